import { StyleSheet, View } from "react-native";
import { memberInvoicePaymentState, memberPaymentStateLabels, memberPaymentStateTones } from "@/features/members/member-money";
import type { MemberInvoice } from "@/features/members/record/member-record";
import { StatusChip } from "@/ui/blocks/status-chip";
import { ThemedText } from "@/ui/text/themed-text";
import { spacingTokens } from "@/ui/theme/tokens";

/** An invoice's name with what of it is paid. */
export function InvoiceTitle({ invoice, text }: { invoice: MemberInvoice; text: string }) {
  const state = memberInvoicePaymentState(invoice);
  return (
    <View style={styles.title}>
      <ThemedText kind="body" strong>
        {text}
      </ThemedText>
      <StatusChip label={memberPaymentStateLabels[state]} tone={memberPaymentStateTones[state]} />
    </View>
  );
}

const styles = StyleSheet.create({
  title: { flexDirection: "row", flexWrap: "wrap", alignItems: "center", justifyContent: "space-between", gap: spacingTokens.sm },
});
