/*
 * Collects a target branch and a reason, then passes both to useMoveBranch. What the form offers
 * is derived from a held copy of the assignment: the branches to choose from, the counts of grants
 * that move and the starting point of the move. The hook also gets the current assignment through
 * props, as its facts.
 */
import { useState } from "react";
import { ActionButton } from "@/ui/blocks/action-button";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { Choices } from "@/ui/forms/choices";
import { Field } from "@/ui/forms/field";
import { useHeld } from "@/ui/forms/use-held";
import { ThemedText } from "@/ui/text/themed-text";
import { teamGrantsThatMove, teamMoveBranchOptions } from "./staff-detail-rules";
import { type MoveProps, useMoveBranch } from "./use-assignment-writes";

export function MoveBranchForm(props: MoveProps) {
  // Keeps the form on one starting point, even if the assignment in props is replaced while the
  // sheet is open.
  const assignment = useHeld(props.assignment, true);
  const options = teamMoveBranchOptions(assignment, props.branches);
  // The first option is taken on the first render alone. With no other active branch it is null,
  // which keeps the button disabled.
  const [target, setTarget] = useState(options[0]?.id ?? null);
  const [reason, setReason] = useState("");
  const { busy, status, move } = useMoveBranch(props, assignment, target);
  const { staff, finance } = teamGrantsThatMove(assignment);
  // A move needs a reason, unlike an end; blanks alone do not count.
  const hasReason = reason.trim().length > 0;
  return (
    <>
      <ThemedText kind="body" tone="muted">{`Grants that move: ${staff.length} attendance · ${finance.length} finance.`}</ThemedText>
      <Choices
        ground="background"
        name="Target branch"
        options={options.map(({ id, name }) => ({ value: id, label: name }))}
        selected={target}
        disabled={busy}
        onSelect={setTarget}
      />
      {options.length === 0 ? (
        <ThemedText kind="body" tone="muted">
          No other active branch is available to move to.
        </ThemedText>
      ) : null}
      <Field
        label="Reason"
        value={reason}
        onChangeText={setReason}
        multiline
        autoCapitalize="sentences"
        hint="Saved with the move and shown in the audited history."
        placeholder="e.g. covering the desk at another branch"
        editable={!busy}
      />
      <PinnedBar>
        <StatusLine {...status} />
        <ActionButton
          label={busy ? "Moving…" : "Move to this branch"}
          disabled={busy || !target || !hasReason}
          onPress={() => target && hasReason && move(target, reason)}
        />
      </PinnedBar>
    </>
  );
}
