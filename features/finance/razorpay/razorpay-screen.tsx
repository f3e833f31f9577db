/*
 * Shows the gym's Razorpay captures and opens a sheet to allocate one of them. Three queries feed
 * it: the intake status, drawn for the owner only, the collection mode, and the captures
 * themselves. The panels report loading and failure, while the rows are built outside them from
 * the same query data. A row without a reason against allocating can be pressed, which opens its
 * record; the form in the sheet then gets the means to amend the captures query, so its result
 * shows in the list behind it.
 */
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { holdsCapability } from "@/features/finance/kit/finance-capabilities";
import { FinanceSheet } from "@/features/finance/kit/records/finance-sheet";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { RecordRows } from "@/features/finance/kit/records/record-rows";
import { useOpenRecord } from "@/features/finance/kit/records/use-open-record";
import { Panel } from "@/ui/blocks/panel";
import { EmptyState } from "@/ui/blocks/state-panels";
import { InOrder } from "@/ui/loading/in-order";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { ThemedText } from "@/ui/text/themed-text";
import { AllocateForm } from "./allocate-form";
import { type Capture, describeCapture, noAllocateReason, stateHeading } from "./capture";
import { useCaptures } from "./use-captures";

/** Money that members paid online, until somebody says which invoice it settles. */
export function RazorpayScreen({ context }: { context: FinanceSectionContext }) {
  const { role, grants } = context;
  const record = useOpenRecord<Capture>();
  const { intake, collection, captures } = useCaptures(context);
  // Allocating takes both capabilities; holding just one leaves the rows as "View only".
  const canAllocate = holdsCapability(role, grants, "finance.payment.confirm") && holdsCapability(role, grants, "finance.payment.verify_noncash");
  const state = collection.data;
  // Rows wait for both answers, because whether a capture can be allocated depends on the
  // collection state. Until then the list is empty, and the line below keeps the sheet closed.
  const listed = (state && captures.data) ?? [];
  const open = state && captures.data && record.shown(listed);
  return (
    <InOrder>
      {role === "owner" ? (
        <QueryPanel query={intake} what="Razorpay status" section="Finance">
          {(status) => status && <Intake {...status} />}
        </QueryPanel>
      ) : null}
      <QueryPanel query={collection} what="collection mode" section="Finance">
        {(collected) => (
          <QueryPanel query={captures} what="Razorpay captures" section="Finance">
            {(all) => (
              <>
                <Panel title={stateHeading(collected).heading} info={stateHeading(collected).body} />
                {all.length === 0 ? <EmptyState title="No captures" detail="No Razorpay payments captured for this gym yet." /> : null}
              </>
            )}
          </QueryPanel>
        )}
      </QueryPanel>
      <RecordRows
        records={listed}
        describe={(capture) => {
          const reason = state && noAllocateReason(capture, state, canAllocate);
          // Only an exact null makes the row pressable. An undefined reason, which means that the
          // collection state is not there yet, must not open the form, so a loose falsy test would
          // be wrong here.
          return { ...describeCapture(capture, reason), onPress: reason === null ? () => record.open(capture.id) : undefined };
        }}
      />
      {open ? (
        <FinanceSheet key={open.id} visible title={`Allocate ${formatMinorCurrency(open.amountMinor, open.currency)}`} onClose={record.close}>
          <AllocateForm context={context} capture={open} canAllocate={canAllocate} amend={captures.amend} host={record.hostOf(open.id)} />
        </FinanceSheet>
      ) : null}
    </InOrder>
  );
}

/**
 * Tying collectionMode to the keys of WAYS makes the type check fail where the status is passed
 * in, should it ever carry a mode that has no wording.
 */
type IntakeProps = { config: { configured: boolean; mode: "test" | "live" | null; enabled: boolean }; collectionMode: keyof typeof WAYS };

function Intake({ config: { configured, mode, enabled }, collectionMode }: IntakeProps) {
  const info = ["Razorpay keys are set in the web dashboard, never on this phone.", `This gym collects through ${WAYS[collectionMode]}.`];
  return (
    <Panel title="Razorpay intake" info={info}>
      <ThemedText kind="label">{configured ? `${mode === "live" ? "Live" : "Test"} keys · ${enabled ? "enabled" : "disabled"}` : "Not configured"}</ThemedText>
    </Panel>
  );
}

/**
 * Standing below Intake does no harm: the component reads it while rendering, which happens after
 * the whole module has been evaluated.
 */
const WAYS = { razorpay: "Razorpay", cash: "cash", manual_upi: "manual UPI" };
