/*
 * Draws one membership period as a card: plan and status on top, then its dates and branch scope,
 * and the time left where there is a label for it. The card keeps no state and passes the recorded
 * values through the shared label helpers. A status without a tone of its own is drawn in the info
 * tone.
 */
import { StyleSheet, View } from "react-native";
import type { LocalPeriod } from "@/data/local/readers";
import { branchScopeLabel, periodStatusLabel, periodTone, planLabel, timeLeftLabel } from "@/features/members/member-labels";
import { Row } from "@/ui/blocks/row";
import { Pill } from "@/ui/blocks/status-chip";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { formatDay } from "@/ui/text/display-dates";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

type MembershipPeriodCardProps = {
  /**
   * Just the fields that the card and its label helpers read, so a caller need not have a whole
   * period at hand.
   */
  period: Pick<LocalPeriod, "planKind" | "status" | "startDate" | "lastValidDate" | "branchScope" | "scopeBranchIds">;
  /**
   * May give nothing for an id it does not know. The card hands it on together with the scope's
   * branch ids.
   */
  branchName: (id: string) => string | null | undefined;
  /** The gym's business date. */
  today: string;
};

/** A recorded fact: it decides nothing about entry. */
export function MembershipPeriodCard({ period, branchName, today }: MembershipPeriodCardProps) {
  const colors = useThemeColors();
  // Measured against the date that is passed in, so the card reads no clock of its own. When
  // nothing comes back, the row is left out.
  const timeLeft = timeLeftLabel(period, today);
  return (
    <View style={[styles.card, { borderColor: colors.line }]}>
      <WrapRow align="center">
        <Share>
          <ThemedText kind="body" strong>
            {planLabel(period.planKind)}
          </ThemedText>
        </Share>
        <Pill label={periodStatusLabel(period.status)} tone={periodTone[period.status] ?? "info"} />
      </WrapRow>
      <Row label="Start" value={formatDay(period.startDate)} />
      <Row label="Last valid day" value={formatDay(period.lastValidDate)} />
      <Row label="Branch scope" value={branchScopeLabel(period.branchScope, period.scopeBranchIds, branchName)} />
      {timeLeft ? <Row label="Time left" value={timeLeft.label} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacingTokens.xs, paddingTop: spacingTokens.sm, borderTopWidth: 1 },
});
