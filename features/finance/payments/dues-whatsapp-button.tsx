import { MessageOnWhatsapp } from "@/features/members/messages/message-on-whatsapp";
import type { PaymentReport } from "./payment-report";
import { useReportedMember } from "./use-reported-member";

/** Reminds the member of what is open; not there while nobody with a phone number is found. */
export function DuesWhatsappButton({ businessId, report }: { businessId: string; report: PaymentReport }) {
  const member = useReportedMember(businessId, report.memberNumber);
  if (!member?.phone) return null;
  return (
    <MessageOnWhatsapp
      phone={member.phone}
      memberName={report.memberName}
      businessId={businessId}
      memberId={member.id}
      defaultPurpose="payment_due"
      outstandingMinor={report.remainingAmountMinor}
      currency={report.currency}
    />
  );
}
