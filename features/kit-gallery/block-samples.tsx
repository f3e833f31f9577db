/*
 * Samples of the kit's blocks for the gallery: buttons and notices, chips, and texts with figures.
 * They run on made-up data, and what a press changes is held in the component that shows it, so
 * the groups don't affect one another. Disabled samples carry working handlers too, which lets a
 * press that got through become visible.
 */
import { useState } from "react";
import { StyleSheet } from "react-native";
import { ActionButton } from "@/ui/blocks/action-button";
import { ActionPair } from "@/ui/blocks/action-pair";
import { ActionTile } from "@/ui/blocks/action-tile";
import { ErrorBlock } from "@/ui/blocks/error-block";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { Metric, Metrics } from "@/ui/blocks/metric";
import { Notice } from "@/ui/blocks/notice";
import { Panel } from "@/ui/blocks/panel";
import { Row } from "@/ui/blocks/row";
import { Pill, StatusChip } from "@/ui/blocks/status-chip";
import { WrapRow } from "@/ui/blocks/wrap-row";
import { ChipScroller } from "@/ui/forms/chip-rows";
import { OptionChip } from "@/ui/forms/option-chip";
import { GroupHeading } from "@/ui/text/group-heading";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { Pressable } from "@/ui/theme/pressable";
import type { StatusTone } from "@/ui/theme/theme";

/**
 * The element type rejects an unknown tone but doesn't notice a missing one, so a new tone has to
 * be added here by hand to appear in the chip row.
 */
const TONES: readonly StatusTone[] = ["success", "warning", "danger", "pending", "neutral", "info"];

/**
 * One counter stands behind the buttons, the link, the tiles and the retry of the error block, so
 * the text at the top tells whether a press reached its handler. The disabled buttons pass the
 * same handler: a count that rises on one of them means that disabled did not hold.
 */
export function ButtonSamples() {
  const [presses, setPresses] = useState(0);
  // The updater form adds to the newest count, so two presses handled before the next render count
  // as two.
  const press = () => setPresses((count) => count + 1);
  return (
    <>
      <Panel title="Check in" info={["The first paragraph says what the panel is for.", "The second one names what it leaves out."]}>
        <ThemedText kind="label">{`Pressed ${presses} times`}</ThemedText>
        <ActionButton label="Record visit" onPress={press} />
        <ActionButton label="Choose another member" variant="quiet" onPress={press} />
        <ActionButton label="Recording is off" disabled onPress={press} />
        <ActionButton label="Nothing to undo" variant="quiet" disabled onPress={press} />
      </Panel>
      <Panel title="Members" action={<ActionButton label="Add" variant="quiet" onPress={press} />}>
        <Pressable role="link" onPress={press} style={styles.link}>
          <ThemedText kind="label" tone="accent">
            Use a different email
          </ThemedText>
        </Pressable>
      </Panel>
      <Panel title="Move 12 members">
        <ActionPair main={<ActionButton label="Move them" onPress={press} />} other={<ActionButton label="Keep them" variant="quiet" onPress={press} />} />
      </Panel>
      <WrapRow>
        <ActionTile primary icon="people-outline" label="Find a member" onPress={press} style={styles.tile} />
        <ActionTile icon="wallet-outline" label="Take a payment" onPress={press} style={styles.tile} />
      </WrapRow>
      <Notice label="Works offline">Check-ins and cash payments are kept on this phone and sent when the connection is back.</Notice>
      <LoadingBlock what="today's arrivals" />
      <ErrorBlock message="The visit could not be recorded." onRetry={press} />
    </>
  );
}

/**
 * The names are React keys, and the selected chip is found by comparing names, so each may occur
 * only once.
 */
const BRANCHES = ["All branches", "Indiranagar", "Koramangala", "Whitefield", "Jayanagar"];

/**
 * Two separate states: the branch chips pick one name out of the list, while the archived chip
 * toggles. "Not available" would set archived to true and "Always on" to false, so a press that
 * slipped through could be seen on "With archived" beside them.
 */
export function ChipSamples() {
  const [branch, setBranch] = useState(BRANCHES[1]);
  const [archived, setArchived] = useState(false);
  return (
    <>
      <ChipScroller>
        {BRANCHES.map((name) => (
          <OptionChip key={name} label={name} selected={name === branch} onPress={() => setBranch(name)} />
        ))}
      </ChipScroller>
      <WrapRow>
        <OptionChip label="With archived" selected={archived} onPress={() => setArchived(!archived)} />
        <OptionChip label="Not available" selected={false} disabled onPress={() => setArchived(true)} />
        <OptionChip label="Always on" selected disabled onPress={() => setArchived(false)} />
      </WrapRow>
      <WrapRow>
        {TONES.map((tone) => (
          <StatusChip key={tone} label={tone} tone={tone} />
        ))}
        <Pill label="Expires in 3 days" />
      </WrapRow>
    </>
  );
}

/**
 * The as const on both lists keeps each entry a literal for the kind and tone props; without it
 * they would widen to plain strings. Neither list is derived from the text component, so a new
 * kind or tone must be added here to be shown.
 */
export function TextSamples() {
  return (
    <>
      <Metrics>
        <Metric label="Arrivals today" value="148" />
        <Metric label="In the gym now" value="37" />
        <Metric label="Collected" value="₹12.4L" />
      </Metrics>
      <Panel title="Asha Venkataraman-Krishnamurthy">
        <Row label="Member number" value="M-0042" />
        <Row label="Membership" value="Quarterly, until 5 Mar 2031" />
        <GroupHeading text="In an emergency" />
        <Row label="Emergency contact" value="Venkatesh Krishnamurthy, +91 98765 43210" />
        {(["title", "heading", "row", "body", "label", "caption"] as const).map((kind) => (
          <ThemedText key={kind} kind={kind}>{`A text of the kind ${kind}`}</ThemedText>
        ))}
        {(["text", "muted", "accent", "danger", "warning", "success"] as const).map((tone) => (
          <ThemedText kind="label" key={tone} tone={tone}>{`A line in the tone ${tone}`}</ThemedText>
        ))}
        <Note kind="caption" text="A note explains in one or two lines what the figures above leave out." />
      </Panel>
    </>
  );
}

/**
 * The minimum height makes the link's press area taller than its line of text, and flex-start opts
 * it out of the parent's stretching.
 */
const styles = StyleSheet.create({
  link: { minHeight: 44, justifyContent: "center", alignSelf: "flex-start" },
  tile: { minHeight: 72, flexBasis: 140 },
});
