/*
 * Lists a member's payments by month under a line that sums them up, and makes those that wait for
 * approval lead to it. The sorted entries feed the summary, the month headings and the part of the
 * list that `useFirstFew` gives, and `PaymentEntry` draws them one by one. Without finance access
 * a note takes the place of the list; without entries there is no panel at all.
 */
import { useRouter } from "expo-router";
import { StyleSheet, View } from "react-native";
import {
  formatMoney,
  type MemberPayment,
  memberPaymentHistoryLabels,
  memberPaymentHistoryTones,
  memberPaymentMethodLabel,
  PAYMENT_HISTORY_LIMIT,
  sortMemberPayments,
} from "@/features/members/member-money";
import type { MemberPaymentPage } from "@/features/members/record/member-record";
import { useFirstFew } from "@/features/members/use-first-few";
import { Panel } from "@/ui/blocks/panel";
import { Pill } from "@/ui/blocks/status-chip";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { formatDayOf } from "@/ui/text/display-dates";
import { GroupHeading } from "@/ui/text/group-heading";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { Pressable } from "@/ui/theme/pressable";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { monthHeading, paymentReferences, paymentSummary } from "./payment-words";
import { pendingPaymentRoute } from "./pending-payment-route";

type MemberPaymentsPanelProps = {
  businessId: string;
  /**
   * Null is treated like an empty page: the panel is left out unless access is denied.
   */
  payments: MemberPaymentPage | null;
  /** The account may not read payments. */
  accessDenied?: boolean;
};

const INFO = ["Reports recorded for this member and the payments confirmed from them.", "Pending reports never reduce a balance."];

/** The newest first, by month. */
export function MemberPaymentsPanel({ businessId, payments, accessDenied = false }: MemberPaymentsPanelProps) {
  // Sorted before anything else, since the currency, the summary and the headings rely on this
  // order.
  const entries = sortMemberPayments(payments?.payments ?? []);
  // Called before the early returns below, because hooks have to run in the same order on every
  // render.
  const { shown, more } = useFirstFew(entries, "payments");
  // Comes before the check for no entries: a denied account may well have none here, and the panel
  // would vanish without saying why.
  if (accessDenied) {
    return (
      <Panel title="Payments">
        <Note text="Payment history is unavailable with your current finance access." />
      </Panel>
    );
  }
  if (entries.length === 0) return null;
  // The currency of the newest entry, or INR where it has none. It serves the summary and also
  // fills in for entries that carry no currency of their own.
  const currency = entries[0]?.currency || "INR";
  // Made for all entries but read by the index in `shown`, so `shown` must be the beginning of
  // `entries` in the same order. A heading is drawn where the month differs from the one before:
  // February, February, January gives headings at 0 and 2. A time that cannot be read gives null
  // and no heading.
  const months = entries.map(({ occurredAt }) => monthHeading(occurredAt));
  return (
    <Panel title="Payments" info={INFO}>
      <ThemedText kind="label">{paymentSummary(entries, currency)}</ThemedText>
      {/* The sum is of these alone. */}
      {payments?.nextCursor ? <Note kind="caption" text={`Showing the ${PAYMENT_HISTORY_LIMIT} most recent entries. Older entries stay recorded.`} /> : null}
      {shown.map((entry, index) => (
        <View key={entry.paymentId ?? entry.reportId} style={styles.entry}>
          {months[index] && months[index] !== months[index - 1] ? <GroupHeading tone="muted" text={months[index]} /> : null}
          <PaymentEntry businessId={businessId} payment={{ ...entry, currency: entry.currency || currency }} />
        </View>
      ))}
      {more}
    </Panel>
  );
}

type PaymentEntryProps = { businessId: string; payment: MemberPayment };

/** One that waits for its approval leads there. */
function PaymentEntry({ businessId, payment }: PaymentEntryProps) {
  const colors = useThemeColors();
  const router = useRouter();
  const { amountMinor, currency, method, occurredAt, receivingBranchName, reportId, status } = payment;
  const amount = formatMoney(amountMinor, currency);
  // A status without a label is shown as it came, and its pill below falls back to the neutral
  // tone.
  const statusWord = memberPaymentHistoryLabels[status] ?? status;
  // Null unless the payment waits for approval and has a report id. This alone decides whether the
  // entry can be pressed.
  const route = pendingPaymentRoute({ businessId, reportId, status });
  // Built once for both forms below, so that an entry reads the same whether or not it can be
  // pressed.
  const facts = (
    <WrapRow align="flex-start">
      <Share least={160} style={styles.words}>
        <ThemedText kind="body" strong>
          {amount}
        </ThemedText>
        {[[memberPaymentMethodLabel(method), formatDayOf(occurredAt), receivingBranchName].join(" · "), paymentReferences(payment)].map((line) => (
          <ThemedText key={line} kind="caption" tone="muted">
            {line}
          </ThemedText>
        ))}
      </Share>
      <Pill label={statusWord} tone={memberPaymentHistoryTones[status] ?? "neutral"} />
    </WrapRow>
  );
  const look = [styles.payment, { borderColor: colors.line }];
  if (!route) return <View style={look}>{facts}</View>;
  return (
    <Pressable
      role="button"
      aria-label={`${statusWord} payment of ${amount}`}
      accessibilityHint="Opens the payment approval"
      onPress={() => router.push(route)}
      style={({ pressed }) => [look, pressed && styles.pressed]}
    >
      {facts}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  entry: { gap: spacingTokens.xs },
  payment: { minHeight: 44, paddingTop: spacingTokens.sm, borderTopWidth: 1 },
  pressed: { opacity: 0.7 },
  words: { gap: 2 },
});
