import { useState } from "react";
import { useSave } from "@/data/saves/use-save";
import { ambiguousSaveCopy, classifyWriteFailure } from "@/data/saves/write-attempts";
import { ActionButton } from "@/ui/blocks/action-button";
import { ActionPair } from "@/ui/blocks/action-pair";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { Choices } from "@/ui/forms/choices";
import { ThemedText } from "@/ui/text/themed-text";
import { branchMoveTargets, branchWriteRefusal, branchWriteRefusalCopy, type ManagedBranch } from "./branch-rules";

type MoveMembersFormProps = {
  sourceBranchId: string;
  branches: readonly ManagedBranch[];
  busy: boolean;
  /** Fails with the server's error. */
  onSubmit: (targetBranchId: string) => Promise<void>;
  onCancel: () => void;
  onReload: () => void;
};

export function MoveMembersForm({ sourceBranchId, branches, busy, onSubmit, onCancel, onReload }: MoveMembersFormProps) {
  const targets = branchMoveTargets(branches, sourceBranchId);
  const [target, setTarget] = useState(targets[0]?.id ?? null);
  const [message, setMessage] = useState<string | null>(null);
  const { busy: isMoving, save } = useSave();
  const locked = busy || isMoving;
  const move = () =>
    save(async () => {
      if (!target) return;
      setMessage(null);
      try {
        await onSubmit(target);
      } catch (error) {
        setMessage(classifyWriteFailure(error) === "ambiguous" ? ambiguousSaveCopy : branchWriteRefusalCopy[branchWriteRefusal(error)]);
        onReload();
      }
    });
  return (
    <>
      {targets.length === 0 ? (
        <ThemedText kind="label" tone="muted">
          There is no other active branch to move them to. Create or reactivate another branch first.
        </ThemedText>
      ) : null}
      <Choices
        ground="background"
        name="Target branch"
        options={targets.map(({ id, name }) => ({ value: id, label: name }))}
        selected={target}
        disabled={locked}
        onSelect={setTarget}
      />
      <PinnedBar>
        <StatusLine tone="danger" message={message} />
        <ActionPair
          main={<ActionButton label={isMoving ? "Moving…" : "Confirm move members"} disabled={locked || !target} onPress={move} />}
          other={<ActionButton label="Cancel" variant="quiet" disabled={locked} onPress={onCancel} />}
        />
      </PinnedBar>
    </>
  );
}
