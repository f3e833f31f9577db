/*
 * Puts together the membership part of a member's record: the period cards, the way to issue
 * another period, and the invoices. A member who still has a local optimistic id gets no issue
 * panel, and the invoices are there only for a live record.
 */
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { MemberPeriodInvoiceSection } from "@/features/members/invoices/member-period-invoice-section";
import type { MemberPanelContext } from "@/features/members/record/member-record";
import { useFirstFew } from "@/features/members/use-first-few";
import { Panel } from "@/ui/blocks/panel";
import { Note } from "@/ui/text/note";
import { MemberPeriodIssuePanel } from "./member-period-issue-panel";
import { MembershipPeriodCard } from "./membership-period-card";

const INFO = ["Period dates are recorded facts; they do not decide entry on their own.", "Invoices are internal, non-statutory records."];

export function MembershipPeriods({ accountId, businessId, memberId, role, record, today }: MemberPanelContext) {
  const { member, branches, periods } = record;
  // `shown` goes to the cards and to the invoice section, so both speak of the same periods. The
  // issue panel gets the full `periods`, including those not shown yet.
  const { shown, more } = useFirstFew(periods, "periods");
  // Undefined when the record holds no branch with that id, which the card's type allows for.
  const branchName = (id: string) => branches.find((branch) => branch.id === id)?.name;
  return (
    <Panel title="Membership periods" info={INFO}>
      {periods.length === 0 ? <Note text="No membership period is recorded." /> : null}
      {shown.map((period) => (
        <MembershipPeriodCard key={period.id} period={period} branchName={branchName} today={today} />
      ))}
      {more}
      {isLocalOptimisticId(memberId) ? null : (
        <MemberPeriodIssuePanel businessId={businessId} memberId={memberId} memberStatus={member.status} role={role} periods={periods} />
      )}
      {record.isLive ? (
        <MemberPeriodInvoiceSection
          accountId={accountId}
          businessId={businessId}
          memberId={memberId}
          memberStatus={member.status}
          homeBranchId={member.homeBranchId}
          role={role}
          periods={shown}
        />
      ) : null}
    </Panel>
  );
}
