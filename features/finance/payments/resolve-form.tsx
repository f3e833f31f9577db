/*
 * Renders the resolve tab: the outcome, the reason and then the fields that belong to the chosen
 * outcome, inside an AttemptForm that carries the send button. The draft lives in useResolution;
 * each field hands back a partial change, and the button calls resolve, which prepares the draft
 * and sends it. The report's two permissions decide which outcomes are offered, and with neither
 * of them a notice takes the form's place.
 */
import { AttemptForm } from "@/features/finance/kit/attempt/attempt-form";
import { SendButton } from "@/features/finance/kit/attempt/send-button";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { EmptyState } from "@/ui/blocks/state-panels";
import { Choices } from "@/ui/forms/choices";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";
import type { PaymentReport } from "./payment-report";
import { VERIFIED_OUTCOMES } from "./payment-resolution";
import type { ReportTabProps } from "./report-tab-props";
import { useResolution } from "./use-resolution";

type ResolveFormProps = ReportTabProps & { queue: readonly PaymentReport[] };

/** Closes a report without money: it was never paid, or reported twice. */
export function ResolveForm({ queue, ...props }: ResolveFormProps) {
  const { report, host } = props;
  // Has to run before the early return below, because React needs the same hooks in the same order
  // on each render, also when no outcome is allowed.
  const { draft, change, candidates, form, write, resolve } = useResolution(props, queue);
  // Outcomes the server has not authorized are not offered. The const assertions keep the values
  // literal, so the selected one fits the draft's outcome type. With only canLinkDuplicate set,
  // the single choice is "duplicate", which is also what startResolution picks.
  const outcomes = [
    ...(report.canResolveNotPaid ? [{ value: "not_paid" as const, label: "Proven not paid" }] : []),
    ...(report.canLinkDuplicate ? [{ value: "duplicate" as const, label: "Duplicate report" }] : []),
  ];
  // With neither permission the starting draft still says "duplicate", so this must stop before
  // the form is drawn.
  if (outcomes.length === 0) return <EmptyState title="Resolve unavailable" detail="The server did not authorize resolution for this report." />;
  // The part below the reason follows draft.outcome and then the number of candidates. Entries of
  // the other outcome stay in the draft when staff switch, as a change replaces only its own key,
  // but prepareResolution sends just the fields of the chosen one. Candidate labels show the
  // amount because duplicateCandidates does not compare it, so two choices may differ there.
  return (
    <AttemptForm
      action={`Resolve ${report.acknowledgementReference}`}
      form={form}
      write={write}
      host={host}
      button={<SendButton label="Record resolution" onPress={resolve} />}
    >
      <Choices name="How the report ends" options={outcomes} selected={draft.outcome} onSelect={(outcome) => change({ outcome })} />
      <FinanceField
        label="Reason (required)"
        placeholder="What the evidence shows"
        maxLength={1000}
        value={draft.reason}
        onChangeText={(reason) => change({ reason })}
      />
      {draft.outcome === "not_paid" ? (
        <>
          <Note text="Lack of credit, elapsed time or uncertainty alone is not enough. Cite an independently checked failed, cancelled or not-sent outcome — the citation is separate from the reason above." />
          <Choices name="Verified outcome" options={VERIFIED_OUTCOMES} selected={draft.evidenceKind} onSelect={(evidenceKind) => change({ evidenceKind })} />
          <FinanceField
            label="Independent outcome citation"
            placeholder="Bank statement line, gateway status, UTR"
            isReference
            value={draft.citation}
            onChangeText={(citation) => change({ citation })}
          />
        </>
      ) : candidates.length === 0 ? (
        <>
          <Note text="No other pending report for this member, branch, currency and method — a duplicate needs a canonical report to keep." />
          {report.canResolveNotPaid ? (
            <Note text="If the same money was confirmed already, close this report as proven not paid: not sent. Cite the ACK of the confirmed one." />
          ) : null}
        </>
      ) : (
        <Choices
          ground="panel"
          name="Report to keep"
          options={candidates.map(({ id, acknowledgementReference, amountMinor, currency }) => ({
            value: id,
            label: `${acknowledgementReference} · ${formatMinorCurrency(amountMinor, currency)}`,
          }))}
          selected={draft.keptReportId}
          onSelect={(keptReportId) => change({ keptReportId })}
        />
      )}
    </AttemptForm>
  );
}
