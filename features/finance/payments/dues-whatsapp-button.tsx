import { StyleSheet, View } from "react-native";
import { MessageOnWhatsapp } from "@/features/members/messages/message-on-whatsapp";
import type { PaymentReport } from "./payment-report";
import { useReportedMember } from "./use-reported-member";

/** Reminds the member of what is open; nothing is seen while nobody with a phone number is found. */
export function DuesWhatsappButton({ businessId, report }: { businessId: string; report: PaymentReport }) {
  const member = useReportedMember(businessId, report.memberNumber);
  return (
    <View style={styles.place}>
      {member?.phone ? (
        <MessageOnWhatsapp
          phone={member.phone}
          memberName={report.memberName}
          businessId={businessId}
          memberId={member.id}
          defaultPurpose="payment_due"
          outstandingMinor={report.remainingAmountMinor}
          currency={report.currency}
        />
      ) : null}
    </View>
  );
}

// What stands below must not move under a finger once the member is found.
const styles = StyleSheet.create({ place: { minHeight: 44 } });
