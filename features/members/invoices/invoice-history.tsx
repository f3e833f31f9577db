/*
 * Folds a period's invoices behind one inline action and renders their lines only while it is
 * open. The entries keep the order in which the caller passes them. Each line is built with the
 * whole list at hand, because `invoiceHistoryLine` looks up linked invoices there to name them by
 * reference.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import type { MemberInvoice } from "@/features/members/record/member-record";
import { InlineAction } from "@/ui/forms/inline-action";
import { formatDateTime } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { spacingTokens } from "@/ui/theme/tokens";
import { invoiceHistoryLine } from "./period-invoices";

/** All invoices that a period has had, the newest first. */
export function InvoiceHistory({ invoices }: { invoices: readonly MemberInvoice[] }) {
  const [isOpen, setIsOpen] = useState(false);
  // With two invoices the closed action reads "Invoice history (2)" and is spoken as "Show invoice
  // history (2)"; once open, both are "Hide invoice history".
  const label = isOpen ? "Hide invoice history" : `Invoice history (${invoices.length})`;
  return (
    <View style={styles.history}>
      <InlineAction label={label} spokenLabel={isOpen ? label : `Show invoice history (${invoices.length})`} onPress={() => setIsOpen(!isOpen)} />
      {isOpen
        ? invoices.map((invoice) => (
            <View key={invoice.id} style={styles.entry}>
              <ThemedText kind="label">{invoiceHistoryLine(invoice, invoices)}</ThemedText>
              {invoice.voidedAt ? <Note kind="caption" text={`Voided ${formatDateTime(invoice.voidedAt)}`} /> : null}
              {invoice.voidReason ? <Note kind="caption" text={`Void reason: ${invoice.voidReason}`} /> : null}
            </View>
          ))
        : null}
    </View>
  );
}

const styles = StyleSheet.create({
  history: { alignItems: "flex-start", gap: spacingTokens.sm },
  entry: { gap: 2 },
});
