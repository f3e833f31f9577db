import { useRouter } from "expo-router";
import { StyleSheet, View } from "react-native";
import { staffApi } from "@/api/staff-api";
import { type AttentionItem, attentionLabel } from "@/features/home/overview/attention-items";
import { openOverviewLink } from "@/features/home/overview/overview-link";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { useFocusReload } from "@/ui/loading/focus-reload";
import { OnlineGate } from "@/ui/loading/online-gate";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";
import { ThemedText } from "@/ui/text/themed-text";
import { FocusPressable } from "@/ui/theme/focus-ring";
import { Icon } from "@/ui/theme/icon";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { useFollowUps } from "./use-follow-ups";

/** What the gym should see to today. Nothing in a build without the staff API, nor for who does not belong to the gym. */
export function AttentionPanel({ businessId }: { businessId: string }) {
  return staffApi ? <FollowUps businessId={businessId} /> : null;
}

function FollowUps({ businessId }: { businessId: string }) {
  const router = useRouter();
  const { isMember, today, itemsOf, isMoneyMissing, reload } = useFollowUps(businessId);
  useFocusReload(reload);
  useScreenRefreshSlot({ reload });
  // The tabs are open below this screen. Pushed, a link would open them once more with each visit.
  const tabs = { push: router.dismissTo };
  if (!isMember) return null;
  return (
    <View style={today.status === "loading" && styles.place}>
      <OnlineGate state={today} what="today's summary" section="Needs attention">
        {(summary) => {
          const items = itemsOf(summary);
          return (
            <Panel title="Needs attention" info={INFO}>
              <ThemedText tone="muted" style={styles.caption}>
                {items.length === 0 ? "Nothing pending" : `${items.length} ${items.length === 1 ? "item" : "items"}`}
              </ThemedText>
              {items.map((item) => (
                <FollowUpRow key={item.id} item={item} onPress={() => openOverviewLink(item.link, businessId, tabs)} />
              ))}
              {items.length === 0 ? <ThemedText kind="caption">All clear for today. New arrivals still appear in the visit log.</ThemedText> : null}
              {items.length === 0 && isMoneyMissing ? <ActionButton label="Try again" variant="quiet" onPress={reload} /> : null}
            </Panel>
          );
        }}
      </OnlineGate>
    </View>
  );
}

const INFO = ["Only rows this account may read are listed.", "Payments awaiting confirmation and outstanding balances appear only if your role may see them."];

function FollowUpRow({ item: { id, tone, count, sentence, link }, onPress }: { item: AttentionItem; onPress: () => void }) {
  const colors = useThemeColors();
  const label = attentionLabel(id);
  return (
    <FocusPressable
      role="button"
      aria-label={`${label}: ${count}. ${sentence}`}
      accessibilityHint={link.label}
      onPress={onPress}
      style={({ pressed }) => [styles.row, { borderColor: colors.line }, pressed && styles.pressed]}
    >
      <View style={styles.words}>
        <View style={styles.head}>
          <ThemedText style={styles.label}>{label}</ThemedText>
          <ThemedText tone={tone === "warning" ? "warning" : "accent"} style={styles.count}>
            {count}
          </ThemedText>
        </View>
        <ThemedText tone="muted" style={styles.sentence}>
          {sentence}
        </ThemedText>
      </View>
      <Icon name="chevron-forward" size={18} color={colors.muted} />
    </FocusPressable>
  );
}

const { sizes } = typographyTokens;

const styles = StyleSheet.create({
  // As high as a panel with three rows, so that the saves below stay about where they are.
  place: { minHeight: 230 },
  caption: { fontFamily: fontFamilies.regular, fontSize: sizes.caption },
  row: { minHeight: 56, flexDirection: "row", alignItems: "center", gap: spacingTokens.sm, paddingTop: spacingTokens.sm, borderTopWidth: 1 },
  pressed: { opacity: 0.6 },
  words: { flex: 1, gap: 2 },
  // Several amounts, or large text, take a line of their own.
  head: { flexDirection: "row", flexWrap: "wrap", columnGap: spacingTokens.sm },
  label: { flexGrow: 1, fontFamily: fontFamilies.semibold, fontSize: sizes.body },
  sentence: { fontFamily: fontFamilies.regular, fontSize: sizes.label, lineHeight: 18 },
  count: { fontFamily: fontFamilies.bold, fontSize: sizes.body },
});
