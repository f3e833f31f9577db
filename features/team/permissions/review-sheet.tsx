/*
 * Shows the last step before a run is sent: a heading with the number of changes, the planned
 * calls grouped by area, the two switches, and notices for ticks that need no call. A single count
 * drives the heading, the empty text and the button, so they agree with each other. Nothing is
 * sent or staged from here; the sheet only calls back to apply or to return to editing.
 */
import { View } from "react-native";
import type { BranchRef } from "@/features/team/model/permission-model";
import { ActionButton } from "@/ui/blocks/action-button";
import { ActionPair } from "@/ui/blocks/action-pair";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { GroupHeading } from "@/ui/text/group-heading";
import { ThemedText } from "@/ui/text/themed-text";
import type { PermissionPlan } from "./permission-plan";
import { groupPlannedCalls, planSkipNotices } from "./permission-texts";

/**
 * Null means that the switch is not being changed: it then gets no line and adds nothing to the
 * count.
 */
type SwitchWord = "Allow" | "Remove" | null;

type ReviewSheetProps = {
  plan: PermissionPlan;
  branches: readonly BranchRef[];
  measurement: SwitchWord;
  announcement: SwitchWord;
  /**
   * While true, both buttons are disabled, so a run can neither be started twice nor be left for
   * the editor through this sheet.
   */
  busy: boolean;
  onApply: () => void;
  onClose: () => void;
};

/** What will be sent, and which ticks need nothing to be sent. */
export function ReviewSheet({ plan, branches, measurement, announcement, busy, onApply, onClose }: ReviewSheetProps) {
  // Each switch counts as one change beside the planned calls. Two calls with measurement "Allow"
  // and announcement null give 2 + 1 = 3, so the button reads "Apply 3 changes". At zero the
  // button stays disabled.
  const count = plan.calls.length + [measurement, announcement].filter(Boolean).length;
  // Zero also picks the plural here, but that word is not shown, as both texts handle zero before
  // they use it.
  const changes = count === 1 ? "change" : "changes";
  return (
    <>
      <ThemedText kind="body" strong>
        {count === 0 ? "Nothing will be sent" : `${count} ${changes} to apply`}
      </ThemedText>
      {groupPlannedCalls(plan.calls, branches).map(({ area, adds, removes }) => (
        <View key={area}>
          <GroupHeading text={area} />
          {adds.map((text) => (
            <ThemedText key={`add ${text}`} kind="body" tone="success">{`Add · ${text}`}</ThemedText>
          ))}
          {removes.map((text) => (
            <ThemedText key={`remove ${text}`} kind="body" tone="danger">{`Remove · ${text}`}</ThemedText>
          ))}
        </View>
      ))}
      {measurement ? <ThemedText kind="body">{`Measurements · ${measurement}`}</ThemedText> : null}
      {announcement ? <ThemedText kind="body">{`Announcements · ${announcement}`}</ThemedText> : null}
      {planSkipNotices(plan, branches).map((notice) => (
        <ThemedText key={notice} kind="label" tone="muted">
          {notice}
        </ThemedText>
      ))}
      {count === 0 ? (
        <ThemedText kind="body" tone="muted">
          Every staged change is already in place, cancelled out or not applicable, so nothing will be sent.
        </ThemedText>
      ) : null}
      <PinnedBar>
        <ActionPair
          main={
            <ActionButton
              label={busy ? "Applying…" : count === 0 ? "Apply changes" : `Apply ${count} ${changes}`}
              disabled={count === 0 || busy}
              onPress={onApply}
            />
          }
          other={<ActionButton label="Back to editing" variant="quiet" disabled={busy} onPress={onClose} />}
        />
      </PinnedBar>
    </>
  );
}
