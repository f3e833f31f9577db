/*
 * Lists a member's invoices with their issued, paid and outstanding amounts. The list comes from
 * `useMemberInvoices`, and its status is handled in a fixed order: loading, refused access, no
 * list, then the list itself. The hooks stand above these early returns because React needs them
 * to run in the same order on every render.
 */
import { StyleSheet, View } from "react-native";
import { formatMoney } from "@/features/members/member-money";
import type { MemberInvoice } from "@/features/members/record/member-record";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { Panel } from "@/ui/blocks/panel";
import { MissingSave } from "@/ui/loading/missing-save";
import { formatDateTime } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { InvoiceTitle } from "./invoice-title";
import { useMemberInvoices } from "./use-member-invoices";

type MemberInvoicesPanelProps = {
  businessId: string;
  memberId: string;
  /** How many there will be about. */
  expected: number;
};

const INFO = ["Invoices issued for this member, with the paid and outstanding balances.", "Pending payment reports do not reduce balances."];

/** With the room above it: what is still to come has its place, and pushes nothing away. */
const INVOICE_HEIGHT = 79;

/** What the member was billed, and what of it is paid. */
export function MemberInvoicesPanel({ businessId, memberId, expected }: MemberInvoicesPanelProps) {
  const { known, lacksSave } = useMemberInvoices(businessId, memberId);
  const { status, invoices } = known;
  const colors = useThemeColors();
  if (status === "loading") {
    // The reserved height follows the expected count: for 3 invoices it is 3 × 79 = 237, less one
    // `spacingTokens.sm`.
    return (
      <Panel title="Invoices" info={INFO}>
        <View style={{ minHeight: expected * INVOICE_HEIGHT - spacingTokens.sm }}>
          <LoadingBlock what="invoices" />
        </View>
      </Panel>
    );
  }
  // Tested before the missing list, so that a refusal that comes without invoices still gets its
  // note instead of an empty place.
  if (status === "access-denied") {
    return (
      <Panel title="Invoices">
        <Note text="Payment history is unavailable with your current finance access." />
      </Panel>
    );
  }
  // Null and an empty list differ: null shows nothing at all, while an empty list is an answer and
  // lets the panel say that no invoices were issued.
  if (!invoices) return null;
  return (
    <Panel title="Invoices" info={INFO}>
      <MissingSave isMissing={lacksSave} />
      {invoices.length === 0 ? <Note text="No invoices issued for this member yet." /> : null}
      {invoices.map((invoice) => (
        <View key={invoice.id} style={[styles.invoice, { borderColor: colors.line }]}>
          <InvoiceTitle invoice={invoice} text={invoice.invoiceReference} />
          <Note kind="caption" text={`Issued ${formatDateTime(invoice.issuedAt)} · ${invoice.branchName}`} />
          <ThemedText kind="label">{amountsOf(invoice)}</ThemedText>
        </View>
      ))}
    </Panel>
  );
}

function amountsOf({ amountMinor, confirmedAmountMinor, outstandingAmountMinor, currency }: MemberInvoice): string {
  // The order of the array decides which amount gets which name. The outstanding amount is taken
  // from the invoice as it stands, not worked out as issued less paid.
  const [issued, paid, outstanding] = [amountMinor, confirmedAmountMinor, outstandingAmountMinor].map((amount) => formatMoney(amount, currency));
  return `Issued ${issued} · Paid ${paid} · Outstanding ${outstanding}`;
}

const styles = StyleSheet.create({ invoice: { borderTopWidth: 1, paddingTop: spacingTokens.sm, gap: 2 } });
