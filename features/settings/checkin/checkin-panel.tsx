/*
 * Lets staff choose how arrivals are confirmed, branch by branch or for all active branches at
 * once. The hook holds the unsaved choices and runs the saves, and the panel draws what it
 * returns. Picking a mode for a branch only makes a draft, which that branch's Save button sends;
 * the buttons for all branches save straight away. One busy flag disables the choices and the
 * buttons together, so no draft is changed from here while a save is running.
 */
import { StyleSheet, View } from "react-native";
import { OutcomeLine } from "@/ui/blocks/outcome-line";
import { Panel } from "@/ui/blocks/panel";
import { Choices } from "@/ui/forms/choices";
import { InlineAction, InlineActions } from "@/ui/forms/inline-action";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { checkinChangeLabel, checkinModeLabels, checkinModes } from "./checkin-rules";
import { type CheckinModesProps, useCheckinModes } from "./use-checkin-modes";

/**
 * Built once, when the module loads; the order of checkinModes is the order on screen.
 */
const MODES = checkinModes.map((mode) => ({ value: mode, label: checkinModeLabels[mode] }));

/**
 * canApplyAll is taken out here because the hook passes whatever it does not name itself on to
 * sendAttempt.
 */
export function CheckinPanel({ canApplyAll, ...props }: CheckinModesProps & { canApplyAll: boolean }) {
  const colors = useThemeColors();
  const { busy, status, savingId, modeOf, choose, saveBranch, saveAll } = useCheckinModes(props);
  return (
    <Panel
      title="Branch check-in"
      info={[
        "Staff confirmation is the safe default: each arrival waits for a staff decision. Automatic check-in records the arrival immediately.",
        "Every change records who made it and when.",
      ]}
    >
      {props.branches.map((branch) => {
        const { branchId, branchName, mode, canManage } = branch;
        // Save stays disabled while this equals the mode in force. With "automatic" in force,
        // picking "staff_confirmed" enables it and picking "automatic" again disables it.
        const chosen = modeOf(branch);
        return (
          <View key={branchId} style={[styles.branch, { borderColor: colors.line }]}>
            <View style={styles.head}>
              <ThemedText kind="label" strong style={styles.name}>
                {branchName}
              </ThemedText>
              {canManage ? (
                <InlineAction
                  atEnd
                  label={savingId === branchId ? "Saving…" : "Save"}
                  spokenLabel={`Save ${branchName}`}
                  disabled={busy || chosen === mode}
                  onPress={() => saveBranch(branch)}
                />
              ) : null}
            </View>
            <Note kind="caption" text={checkinChangeLabel(branch)} />
            <Choices
              name={`Check-in at ${branchName}`}
              options={MODES}
              selected={chosen}
              disabled={busy || !canManage}
              onSelect={(choice) => choose(branch, choice)}
            />
            {canManage ? null : <Note kind="caption" text="You cannot change this branch's setting." />}
          </View>
        );
      })}
      {canApplyAll ? (
        <View style={[styles.branch, { borderColor: colors.line }]}>
          <ThemedText kind="label" strong>
            Every active branch
          </ThemedText>
          <InlineActions>
            {MODES.map(({ value, label }) => (
              <InlineAction key={value} label={`Set all ${label.toLowerCase()}`} disabled={busy} onPress={() => saveAll(value)} />
            ))}
          </InlineActions>
        </View>
      ) : null}
      <OutcomeLine {...status} />
    </Panel>
  );
}

/**
 * The zero minimum width lets a long branch name shrink beside the button, and the minimum height
 * holds where there is no Save button.
 */
const styles = StyleSheet.create({
  branch: { borderTopWidth: StyleSheet.hairlineWidth, paddingTop: spacingTokens.xs, gap: spacingTokens.xs },
  head: { minHeight: 44, flexDirection: "row", alignItems: "center", gap: spacingTokens.sm },
  name: { flex: 1, minWidth: 0 },
});
