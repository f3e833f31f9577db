/*
 * Gives the owner an invoice block for each period, followed by the outcome of the latest attempt
 * and the way to a fresh status. A single `usePeriodInvoicing` call serves all blocks, so the
 * typed reasons, the open sheet and the running issue are shared between the periods. The invoices
 * known to the record go into that hook, and the `register` it returns decides which warning is
 * shown.
 */
import { Fragment } from "react";
import type { LocalPeriod } from "@/data/local/readers";
import type { StaffRole } from "@/features/frame/role-rights";
import { ActionButton } from "@/ui/blocks/action-button";
import { Revealed } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { ThemedText } from "@/ui/text/themed-text";
import { canIssueInvoices } from "./invoice-issue-intents";
import { PeriodInvoiceBlock } from "./period-invoice-block";
import { useMemberInvoices } from "./use-member-invoices";
import { usePeriodInvoicing } from "./use-period-invoicing";

type MemberPeriodInvoiceSectionProps = {
  accountId: string;
  businessId: string;
  memberId: string;
  memberStatus: "active" | "archived";
  homeBranchId: string | null;
  role: StaffRole | null;
  /** The one that started last comes first. */
  periods: readonly LocalPeriod[];
};

/** Stands at the foot of the periods, only for a record that came from the server, and only for the gym's owner. */
export function MemberPeriodInvoiceSection({ memberId, memberStatus, role, periods, ...input }: MemberPeriodInvoiceSectionProps) {
  const isOwner = canIssueInvoices(role);
  const isArchived = memberStatus === "archived";
  const { known } = useMemberInvoices(input.businessId, memberId);
  const invoicing = usePeriodInvoicing({ ...input, known, isOwner, isArchived });
  // Has to stay below the hooks, which must run on every render whatever the role. They run for
  // other roles too, which is why `isOwner` is also handed to `usePeriodInvoicing`.
  if (!isOwner) return null;
  const { register, isIssuing, notice, review } = invoicing;
  // While a replacement is open its sheet says what came of it.
  const told = review ? null : notice;
  // Refused access has its own warning at the foot, so it is kept out of `freshening`; otherwise
  // two warnings and two refresh buttons could stand together.
  const isDenied = register.status === "access-denied";
  // Built once and placed in one of two spots: inside the notice of the period whose outcome is
  // unknown, or else below all periods. Staleness counts beside failure, because a list can still
  // be shown after an issue has made it too old to rely on.
  const freshening =
    !isDenied && (register.status === "failed" || register.isStale) ? (
      <>
        <ThemedText kind="label" tone="warning">
          Invoice status needs a fresh server response before issuing or replacing an invoice.
        </ThemedText>
        <ActionButton label="Retry invoice status" variant="quiet" disabled={isIssuing} onPress={() => register.refresh()} />
      </>
    ) : null;
  return (
    <>
      {periods.map((period, index) => (
        <Fragment key={period.id}>
          <PeriodInvoiceBlock period={period} isArchived={isArchived} invoicing={invoicing} isFirst={index === 0} />
          {told?.periodId === period.id ? (
            <Revealed news={told.text}>
              {told.invoice === "unknown" ? freshening : null}
              <StatusLine message={told.text} />
            </Revealed>
          ) : null}
        </Fragment>
      ))}
      {told?.invoice === "unknown" ? null : freshening}
      {isDenied ? (
        <>
          <ThemedText kind="label" tone="warning">
            Invoice access is unavailable. Refresh the status before using cached invoice data.
          </ThemedText>
          <ActionButton label="Refresh invoice status" variant="quiet" disabled={isIssuing} onPress={() => register.refresh()} />
        </>
      ) : null}
    </>
  );
}
