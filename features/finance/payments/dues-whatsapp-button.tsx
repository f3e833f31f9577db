import { StyleSheet, View } from "react-native";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { MessageOnWhatsapp } from "@/features/members/messages/message-on-whatsapp";
import { useOnlineQuery } from "@/ui/loading/online-query";
import type { PaymentReport } from "./payment-report";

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

/** The member with exactly this number; a search also finds names and phone numbers that begin with it. */
function useReportedMember(businessId: string, memberNumber: string) {
  const { data } = useOnlineQuery(() => requireBusinessApi(businessId).members.search({ query: memberNumber }), [businessId, memberNumber]);
  return data?.members.find((member) => member.memberNumber === memberNumber) ?? null;
}
