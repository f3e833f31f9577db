/*
 * Lays out the permission screen of one person: a summary with the edit actions, the general and
 * finance panels, the change history and, in edit mode, a scope picker and a pinned bar that leads
 * to the review sheet. The edit state lives in usePermissionEdits, and its result is handed to
 * every part that shows or changes staged edits. Ticks are staged at the chosen scope, reviewed as
 * a plan and sent from there through edits.apply. Batch granting runs beside this, with its own
 * sheet and its own busy state.
 */
import { useState } from "react";
import type { useSave } from "@/data/saves/use-save";
import { BatchGrantForm } from "@/features/team/batch/batch-grant-form";
import {
  branchScopeName,
  type FinanceGrantRecord,
  financeHistoryForAssignment,
  homeBranchLabel,
  type TeamAssignment,
  teamRoleLabel,
} from "@/features/team/model/permission-model";
import { ActionButton } from "@/ui/blocks/action-button";
import { Notice } from "@/ui/blocks/notice";
import { Panel } from "@/ui/blocks/panel";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { Row } from "@/ui/blocks/row";
import { Choices } from "@/ui/forms/choices";
import { FormSheet } from "@/ui/forms/form-sheet";
import { ThemedText } from "@/ui/text/themed-text";
import type { ApplyResults } from "./apply-changes";
import { ChangeHistory } from "./change-history";
import { FinancePanel } from "./finance-panel";
import { GeneralPanel } from "./general-panel";
import type { SwitchValues } from "./permission-plan";
import { ReviewSheet } from "./review-sheet";
import { type PermissionEdits, usePermissionEdits } from "./use-permission-edits";
import type { PermissionData } from "./use-staff-permissions";

/**
 * Of these, businessId, saving and onResults are not read by the body itself; they travel in the
 * rest props to usePermissionEdits.
 */
type PermissionsBodyProps = {
  businessId: string;
  assignment: TeamAssignment;
  branches: PermissionData["branches"];
  /** Of the whole gym. */
  financeGrants: readonly FinanceGrantRecord[];
  measurementCanRecord: boolean;
  announcementCanSend: boolean;
  saving: ReturnType<typeof useSave>;
  onResults: (results: ApplyResults) => void;
};

/** What one person may do; in edit mode, with ticks at one scope at a time. */
export function PermissionsBody({ assignment, branches, financeGrants, measurementCanRecord, announcementCanSend, ...props }: PermissionsBodyProps) {
  // The saved values of the two switches, under the same keys as the staged ones. The hook and
  // GeneralPanel get the same object, so both start from the same values.
  const switches = { measurement: measurementCanRecord, announcement: announcementCanSend };
  // Called once here, so that the panels, the scope picker, the pinned bar and the review sheet
  // all work on one set of staged edits.
  const edits = usePermissionEdits({ ...props, assignment, branches, switches });
  const { isEditing, stagedCount, scope } = edits;
  // Follows the scope picker, so the ticks in both panels name the scope that a press would apply
  // to. A null scope is named as all branches.
  const scopeName = branchScopeName(scope, branches);
  // The incoming grants cover the whole gym and are narrowed to this assignment first.
  // ChangeHistory gets the full result, whatever the status of a grant.
  const history = financeHistoryForAssignment(financeGrants, assignment.assignmentId);
  // Only grants in force go to FinancePanel, which would otherwise show an ended grant as still
  // held.
  const active = history.filter(({ status }) => status === "active");
  return (
    <>
      <Panel
        title={assignment.displayName}
        info={[
          "Each grant names exactly one power at one scope. Holding a role grants nothing by itself.",
          "Every change is checked again the moment it is saved.",
        ]}
      >
        <Row label="Role" value={teamRoleLabel(assignment.role)} />
        <Row label="Home branch" value={homeBranchLabel(assignment)} />
        {isEditing ? <ThemedText kind="body" tone="muted">{`${stagedCount} staged · nothing is saved until you apply.`}</ThemedText> : null}
        {assignment.role === "owner" ? (
          <Notice label="Owners hold full access">The owner holds every permission in this gym implicitly, so there is nothing to grant or revoke here.</Notice>
        ) : (
          <EditActions {...props} assignment={assignment} branches={branches} edits={edits} />
        )}
      </Panel>
      {isEditing ? <ScopePanel branches={branches} edits={edits} /> : null}
      <GeneralPanel assignment={assignment} switches={switches} edits={edits} scopeName={scopeName} />
      <FinancePanel assignment={assignment} grants={active} branches={branches} edits={edits} scopeName={scopeName} />
      <ChangeHistory assignment={assignment} financeGrants={history} branches={branches} />
      {isEditing ? (
        <PinnedBar>
          <ThemedText kind="body" tone="muted">
            {stagedCount === 0 ? "Nothing is staged yet. Tick a permission above." : `${stagedCount} ${stagedCount === 1 ? "change" : "changes"} staged.`}
          </ThemedText>
          <ActionButton label="Review changes" disabled={stagedCount === 0} onPress={edits.review} />
        </PinnedBar>
      ) : null}
      <FormSheet
        visible={edits.isReviewing}
        title="Review changes"
        intro="Nothing has been sent yet. Apply sends these changes one call at a time, in this order."
        busy={edits.isApplying}
        onClose={edits.closeReview}
      >
        {edits.isReviewing ? (
          <ReviewSheet
            plan={edits.plan}
            branches={branches}
            measurement={switchWord(edits, "measurement")}
            announcement={switchWord(edits, "announcement")}
            busy={edits.isApplying}
            onApply={edits.apply}
            onClose={edits.closeReview}
          />
        ) : null}
      </FormSheet>
    </>
  );
}

/**
 * Gives the review sheet one word per switch: "Allow" for a change to true, "Remove" for a change
 * to false, and null when the switch has no change.
 */
function switchWord({ switchChanges }: PermissionEdits, kind: keyof SwitchValues): "Allow" | "Remove" | null {
  const change = switchChanges.find((switched) => switched.kind === kind);
  if (!change) return null;
  return change.value ? "Allow" : "Remove";
}

type EditActionsProps = Pick<PermissionsBodyProps, "businessId" | "assignment" | "branches"> & { edits: PermissionEdits };

/**
 * Offers entering or leaving edit mode, and batch granting in either mode. Both are disabled while
 * staged edits are being applied, so no second batch of grants is started in the middle of that
 * run. It is not rendered for an owner, who holds everything implicitly.
 */
function EditActions({ businessId, assignment, branches, edits }: EditActionsProps) {
  // The form is mounted only while this is true, so closing the sheet discards whatever was picked
  // in it and the next opening starts afresh.
  const [isBatchOpen, setIsBatchOpen] = useState(false);
  // Set by the batch form through onBusyChange. It is kept here rather than in the form because
  // the sheet and the button that opens it depend on it too.
  const [isBatchBusy, setIsBatchBusy] = useState(false);
  const closeBatch = () => setIsBatchOpen(false);
  return (
    <>
      {edits.isEditing ? (
        <ActionButton label="Cancel edit" variant="quiet" disabled={edits.isApplying} onPress={edits.leave} />
      ) : (
        <ActionButton label="Edit permissions" disabled={edits.isApplying} onPress={edits.edit} />
      )}
      <ActionButton label="Grant several permissions at once" variant="quiet" disabled={edits.isApplying || isBatchBusy} onPress={() => setIsBatchOpen(true)} />
      <FormSheet
        visible={isBatchOpen}
        title="Grant several permissions"
        intro="Pick permissions, then where they apply. Nothing is sent until you review the exact grants."
        busy={isBatchBusy}
        onClose={closeBatch}
      >
        {isBatchOpen ? (
          <BatchGrantForm
            assignment={assignment}
            branches={branches}
            businessId={businessId}
            busy={isBatchBusy}
            onBusyChange={setIsBatchBusy}
            onDone={closeBatch}
          />
        ) : null}
      </FormSheet>
    </>
  );
}

/**
 * The value of the "All branches" option, which is shown as selected when the scope is null.
 */
const ALL = "";

/**
 * Picks the scope for the ticks in both panels. One scope is chosen at a time, but edits staged at
 * another scope are separate entries, since the scope is part of their key. The choice is locked
 * while changes are being applied.
 */
function ScopePanel({ branches, edits }: { branches: PermissionData["branches"]; edits: PermissionEdits }) {
  // New grants can be aimed at active branches only. The panels and the history still receive the
  // unfiltered list for naming scopes.
  const active = branches.filter(({ status }) => status === "active");
  return (
    <Panel title="Scope for these changes" info="Grants apply at one scope: the whole business or one branch.">
      <Choices
        name="Scope for these changes"
        options={[{ value: ALL, label: "All branches" }, ...active.map(({ id, name }) => ({ value: id, label: name }))]}
        selected={edits.scope ?? ALL}
        disabled={edits.isApplying}
        onSelect={(branchId) => edits.setScope(branchId || null)}
      />
    </Panel>
  );
}
