/*
 * Keeps the staged permission edits of one staff member and sends them as a single run. Ticks and
 * switches change only local state; the plan is worked out again on every render from the
 * assignment and those edits. Applying turns the plan into items, sends them in one batch, clears
 * the edits, waits for the read and then hands the results to the section. The busy flag comes
 * from the save object passed in, so it is shared with whoever holds that object.
 */
import { useState } from "react";
import { asOneSave, whenRead } from "@/api/saves";
import type { useSave } from "@/data/saves/use-save";
import type { BranchRef, GrantScope, TeamAssignment } from "@/features/team/model/permission-model";
import { type ApplyResults, applyChanges, sendApplyItem, stoppedCopy } from "./apply-changes";
import {
  applyItemsForPlan,
  buildPermissionPlan,
  changedSwitches,
  emptyPendingEdits,
  type PendingAdd,
  type Power,
  pendingEditCount,
  type SwitchValues,
} from "./permission-plan";
import { isTicked, toggleTick } from "./permission-ticks";

type PermissionEditsProps = {
  businessId: string;
  assignment: TeamAssignment;
  branches: readonly BranchRef[];
  /** As the server has them. */
  switches: SwitchValues;
  /** Of the section, which outlives the page when it may not be read any more. */
  saving: ReturnType<typeof useSave>;
  onResults: (results: ApplyResults) => void;
};

/** What is ticked but not sent yet, and the run that sends it. Staged edits survive a fresh read and are planned against the fresh grants. */
export function usePermissionEdits({ businessId, assignment, branches, switches, saving, onResults }: PermissionEditsProps) {
  const [isEditing, setIsEditing] = useState(false);
  const [isReviewing, setIsReviewing] = useState(false);
  const [edits, setEdits] = useState(emptyPendingEdits);
  // Null stands for all branches. Leaving the editor does not reset the choice.
  const [scope, setScope] = useState<GrantScope>(null);
  const isApplying = saving.busy;
  const plan = buildPermissionPlan(assignment, edits);
  // Ties a power to the scope chosen now. The scope is stored with the staged edit, so choosing
  // another branch later does not move earlier ticks.
  const atScope = (power: Power): PendingAdd => ({ ...power, branchId: scope });

  const leave = () => {
    setEdits(emptyPendingEdits);
    setIsReviewing(false);
    setIsEditing(false);
  };
  const apply = () => {
    const items = applyItemsForPlan(plan, edits, switches);
    // With nothing to send, no save is started, so the busy state and the results stay untouched.
    if (items.length === 0) return;
    const { assignmentId, displayName } = assignment;
    const work = async () => {
      const results = await asOneSave((batch) => applyChanges(items, branches, (item) => sendApplyItem({ businessId, assignmentId, batch }, item)));
      // The edits are dropped as soon as the calls are done, and the results follow only after the
      // wait below. Were sending to throw, this line would not be reached and the staged edits
      // would remain.
      leave();
      await whenRead();
      onResults(results);
      // Only a stopped run returns a text to the save; a run that went through its whole list
      // returns null.
      return results.stopped ? stoppedCopy(results) : null;
    };
    saving.save(work, { about: displayName });
  };

  return {
    isEditing,
    edit: () => setIsEditing(true),
    leave,
    scope,
    setScope,
    isTicked: (power: Power) => isTicked(assignment, edits, atScope(power)),
    // Builds on the state before it, not on the rendered one, so several ticks handled in one
    // render are all kept.
    toggle: (power: Power) => setEdits((before) => toggleTick(assignment, before, atScope(power))),
    // A staged value wins even when it is false: with true on the server and false staged, the
    // switch shows false. Only a switch that was not touched falls back to the server's value.
    switchValue: (kind: keyof SwitchValues) => edits[kind] ?? switches[kind],
    toggleSwitch: (kind: keyof SwitchValues) => setEdits((before) => ({ ...before, [kind]: !(before[kind] ?? switches[kind]) })),
    stagedCount: pendingEditCount(edits, switches),
    plan,
    switchChanges: changedSwitches(edits, switches),
    isReviewing,
    review: () => setIsReviewing(true),
    closeReview: () => setIsReviewing(false),
    isApplying,
    apply,
  };
}

export type PermissionEdits = ReturnType<typeof usePermissionEdits>;
