/*
 * Decides how the payment form opens when a route may name a member. Without an id the form
 * appears at once with nobody chosen. With one, the member is looked up first, and the form
 * follows with that member filled in or with a notice above it, so a failed lookup never blocks
 * reporting.
 */
import { TextPanel } from "@/features/frame/text-panel";
import { notedMemberName } from "@/features/members/payments/noted-member-name";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { decidePreselectForm } from "./payment-report";
import { PaymentReportForm, type PaymentReportFormProps } from "./payment-report-form";
import { useNamedMember } from "./use-payment-desk";

type FormFacts = Omit<PaymentReportFormProps, "initialMember" | "notice">;

type PreselectMemberProps = FormFacts & { initialMemberId: string | null };

/** Opens the form for the member that the route names, if any. */
export function PreselectMember({ initialMemberId, ...form }: PreselectMemberProps) {
  // The lookup is a component of its own so that its hook runs only when there is an id; hooks
  // cannot be called conditionally.
  if (initialMemberId === null) return <PaymentReportForm {...form} initialMember={null} />;
  return <PreselectLookup {...form} memberId={initialMemberId} />;
}

type PreselectLookupProps = FormFacts & { memberId: string };

function PreselectLookup({ memberId, ...form }: PreselectLookupProps) {
  const { accountId, businessId, online } = form;
  const load = useNamedMember({ accountId, businessId, online, memberId });
  // A failed load and a refused answer both become null, which leads to the notice.
  const member = load.status === "ready" && load.data.ok ? load.data.data : null;
  const { showForm, showUnavailablePanel, initialMember } = decidePreselectForm({ status: load.status, member });
  if (!showForm) return <LoadingBlock what="selected member" />;
  const notice = showUnavailablePanel ? <TextPanel title="Selected member unavailable" text={unavailableCopy(notedMemberName(memberId))} /> : null;
  return <PaymentReportForm {...form} initialMember={initialMember} notice={notice} />;
}

function unavailableCopy(name: string | null): string {
  return name
    ? `“${name}” could not be confirmed. Search for the member below instead.`
    : "The preselected member could not be loaded. Search for the member below instead.";
}
