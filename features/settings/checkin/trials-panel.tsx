/*
 * Shows the switch for member free trials and saves it on request. Pressing the switch only
 * changes the wanted value in useTrialSetting; nothing is sent until Save is pressed. Whoever
 * cannot manage the setting sees a disabled switch with a note and no Save button.
 */
import { StyleSheet, View } from "react-native";
import { OutcomeLine } from "@/ui/blocks/outcome-line";
import { Panel } from "@/ui/blocks/panel";
import { CheckRow } from "@/ui/forms/check-row";
import { InlineAction } from "@/ui/forms/inline-action";
import { Note } from "@/ui/text/note";
import { type TrialsPanelProps, useTrialSetting } from "./use-trial-setting";

export function TrialsPanel(props: TrialsPanelProps) {
  const { canManage } = props.settings;
  // Save is drawn while the choice differs from the setting. busy keeps it there if the setting
  // catches up with the choice before the save has ended.
  const { busy, status, enabled, toggle, hasChanged, save } = useTrialSetting(props);
  return (
    <Panel
      title="Member free trials"
      info={[
        "Trials are off by default. Turning them off never revokes a trial already recorded: that member keeps the deadline they were given.",
        "Staff may grant a free trial through the member screens.",
      ]}
    >
      <CheckRow label="Offer free trials to new members" checked={enabled} disabled={busy || !canManage} onPress={toggle} />
      {canManage ? null : <Note kind="caption" text="Only the gym owner can change this." />}
      {canManage && (hasChanged || busy) ? (
        <View style={styles.save}>
          <InlineAction atEnd label={busy ? "Saving…" : "Save"} spokenLabel="Save member free trials" disabled={busy} onPress={save} />
        </View>
      ) : null}
      <OutcomeLine {...status} />
    </Panel>
  );
}

const styles = StyleSheet.create({ save: { alignItems: "flex-end" } });
