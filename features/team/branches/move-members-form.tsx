/*
 * Lets the user pick the branch that takes over another branch's members and confirm the move.
 * `useMemberMove` holds the choice, the request and its status; the form draws them and locks its
 * controls.
 */
import { ActionButton } from "@/ui/blocks/action-button";
import { ActionPair } from "@/ui/blocks/action-pair";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { Choices } from "@/ui/forms/choices";
import { Note } from "@/ui/text/note";
import { type MemberMove, useMemberMove } from "./use-member-move";

type MoveMembersFormProps = MemberMove & { busy: boolean; onCancel: () => void };

export function MoveMembersForm({ busy, onCancel, ...facts }: MoveMembersFormProps) {
  const { targets, target, setTarget, status, isMoving, move } = useMemberMove(facts);
  // `busy` stands for the panel's other branch writes and `isMoving` for this move. They run under
  // separate guards, so either one has to lock the form.
  const locked = busy || isMoving;
  // If no other branch is active on opening, `target` is null and the confirm button stays
  // disabled; the note says why.
  return (
    <>
      {targets.length === 0 ? <Note text="There is no other active branch to move them to. Create or reactivate another branch first." /> : null}
      <Choices
        ground="background"
        name="Target branch"
        options={targets.map(({ id, name }) => ({ value: id, label: name }))}
        selected={target}
        disabled={locked}
        onSelect={setTarget}
      />
      <PinnedBar>
        <StatusLine {...status} />
        <ActionPair
          main={<ActionButton label={isMoving ? "Moving…" : "Confirm move members"} disabled={locked || !target} onPress={move} />}
          other={<ActionButton label="Cancel" variant="quiet" disabled={locked} onPress={onCancel} />}
        />
      </PinnedBar>
    </>
  );
}
