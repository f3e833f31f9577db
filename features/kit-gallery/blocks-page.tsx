/*
 * Assembles the gallery's samples into one scrolling page of titled sections. The outer component
 * only sets up the refresh provider; the scroller inside takes the refresh state from it and wires
 * that to the pull control. The appearance chips come first, so the samples below can be looked at
 * under each theme preference.
 */
import type { ReactNode } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { WrapRow } from "@/ui/blocks/wrap-row";
import { OptionChip } from "@/ui/forms/option-chip";
import { PullRefreshControl } from "@/ui/loading/pull-refresh-control";
import { ScreenRefreshProvider, useScreenRefreshState } from "@/ui/loading/screen-refresh";
import { ThemedText } from "@/ui/text/themed-text";
import { useAppearancePreference } from "@/ui/theme/appearance";
import { THEME_PREFERENCE_LABELS, THEME_PREFERENCES } from "@/ui/theme/theme-preference";
import { spacingTokens } from "@/ui/theme/tokens";
import { ButtonSamples, ChipSamples, TextSamples } from "./block-samples";
import { BarChartSamples, DonutChartSamples, TrendChartSamples } from "./chart-samples";
import { ChoiceSamples, MemberSearchSample } from "./choice-samples";
import { PassDocumentSample, ReportDocumentSample } from "./document-samples";
import { FieldSamples, MoneyAndTimeSamples, SheetSamples } from "./form-samples";
import { GymSamples } from "./gym-samples";
import { StatePanelSamples } from "./state-samples";

/**
 * The hook that reads the refresh state has to run below the provider, which is why the scroller
 * is a component of its own.
 */
export function BlocksPage() {
  return (
    <ScreenRefreshProvider>
      <BlocksScroller />
    </ScreenRefreshProvider>
  );
}

function BlocksScroller() {
  const { active, refreshing, onRefresh } = useScreenRefreshState();
  return (
    <ScrollView role="main" refreshControl={<PullRefreshControl enabled={active} refreshing={refreshing} onRefresh={onRefresh} />}>
      <View style={styles.column}>
        <ThemedText kind="title" role="heading" aria-level={1}>
          Interface kit
        </ThemedText>
        <AppearanceChoice />
        <Section title="Buttons and notices">
          <ButtonSamples />
        </Section>
        <Section title="Chips">
          <ChipSamples />
        </Section>
        <Section title="Texts and figures">
          <TextSamples />
        </Section>
        <Section title="Form fields">
          <FieldSamples />
          <MoneyAndTimeSamples />
          <ChoiceSamples />
          <MemberSearchSample />
        </Section>
        <Section title="Sheets">
          <SheetSamples />
        </Section>
        <Section title="Gym selector">
          <GymSamples />
        </Section>
        <Section title="State panels">
          <StatePanelSamples />
        </Section>
        <Section title="Charts">
          <BarChartSamples />
          <TrendChartSamples />
          <DonutChartSamples />
        </Section>
        <Section title="Documents">
          <PassDocumentSample />
          <ReportDocumentSample />
        </Section>
      </View>
    </ScrollView>
  );
}

/**
 * The choice isn't held here: a press hands it to the appearance hook, and the selected chip
 * follows what that hook returns. Chips are drawn from the preference list and look up their label
 * by the same value, so a new preference needs a label too. The radiogroup role tells assistive
 * technology that the chips form one choice.
 */
function AppearanceChoice() {
  const { preference, setPreference } = useAppearancePreference();
  return (
    <View role="radiogroup" aria-label="Appearance">
      <WrapRow>
        {THEME_PREFERENCES.map((choice) => (
          <OptionChip key={choice} label={THEME_PREFERENCE_LABELS[choice]} selected={choice === preference} onPress={() => setPreference(choice)} />
        ))}
      </WrapRow>
    </View>
  );
}

/**
 * Samples that return a fragment put their panels straight into this view, so the gap falls
 * between those panels as well. The level 2 heading sits under the page's single level 1 title.
 */
function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View style={styles.section}>
      <ThemedText kind="heading" role="heading" aria-level={2}>
        {title}
      </ThemedText>
      {children}
    </View>
  );
}

/**
 * The column fills a narrow screen; on a wider one it stops at 640 and is centred.
 */
const styles = StyleSheet.create({
  column: { width: "100%", maxWidth: 640, alignSelf: "center", padding: spacingTokens.lg, gap: spacingTokens.xl },
  section: { gap: spacingTokens.md },
});
