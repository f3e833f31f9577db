/*
 * Draws the branch list, the button for adding a branch and the sheet for the action that is open.
 * The cards, the panel and the sheet share the state of one `useBranchWrites`. Opening a sheet
 * sets its subject, which picks both the texts and the form, and the form calls back into the same
 * writes. Moving members is the exception, as its form brings a save of its own.
 */
import { ActionButton } from "@/ui/blocks/action-button";
import { ActionPair } from "@/ui/blocks/action-pair";
import { OutcomeLine } from "@/ui/blocks/outcome-line";
import { Panel } from "@/ui/blocks/panel";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { FormSheet } from "@/ui/forms/form-sheet";
import { InlineAction } from "@/ui/forms/inline-action";
import { ThemedText } from "@/ui/text/themed-text";
import { BranchCard } from "./branch-card";
import { BranchNameForm } from "./branch-name-form";
import { countedMembers } from "./branch-rules";
import { MoveMembersForm } from "./move-members-form";
import { type BranchSheet, type BranchWrites, type BranchWritesProps, useBranchWrites } from "./use-branch-writes";

/** The gym's branches: made, renamed, emptied, closed and opened again. */
export function BranchesPanel(props: BranchWritesProps) {
  const writes = useBranchWrites(props);
  const { busyAction, failure, isFromSheet, sheet, closeSheet } = writes;
  // A failure has three places. One from a card is announced on the panel, one from an open sheet
  // is left to that sheet, and one whose sheet has been closed stays on the panel as plain text.
  // The form is mounted only while the sheet is open and is keyed by the number of openings, so
  // each opening starts with fresh state.
  return (
    <Panel
      title="Branches"
      info={[
        "Deactivating a branch stops new work there. It is refused while the branch has an open cash session, members on roll or staff permissions scoped to it, and at least one active branch must remain.",
        "History is always kept; reactivating puts the branch back in the pickers.",
      ]}
    >
      {props.branches.map((branch) => (
        <BranchCard key={branch.id} branch={branch} writes={writes} />
      ))}
      {!failure || !isFromSheet ? (
        <OutcomeLine tone="danger" message={failure} />
      ) : sheet.isOpen ? null : (
        <ThemedText kind="body" tone="danger">
          {failure}
        </ThemedText>
      )}
      <InlineAction belowRows label="Add a branch" disabled={busyAction !== null} onPress={() => writes.openSheet({ kind: "add" })} />
      <FormSheet visible={sheet.isOpen} {...sheetTexts(sheet.subject)} busy={busyAction !== null} onClose={closeSheet}>
        {sheet.isOpen ? <SheetForm key={sheet.opening} subject={sheet.subject} writes={writes} {...props} /> : null}
      </FormSheet>
    </Panel>
  );
}

/**
 * Also called for a closed sheet, whose subject is kept so that the title doesn't change while it
 * slides away.
 */
function sheetTexts(subject: BranchSheet): { title: string; intro?: string } {
  switch (subject.kind) {
    case "add":
      return { title: "Add a branch", intro: "A new branch starts active and empty. Deactivated branches still count in history, never in the pickers." };
    case "rename":
      return { title: "Rename branch", intro: "Existing records keep their saved historical names." };
    case "move":
      // The count is the one held by the subject since the sheet was opened: 3 members give "Move
      // 3 members from North".
      return {
        title: `Move ${countedMembers(subject.branch.activeMemberCount)} from ${subject.branch.name}`,
        intro: "Archived members and past visits stay unchanged. Membership invoices remain assigned to their issuing branch.",
      };
    case "deactivate":
      return { title: `Deactivate ${subject.branch.name}?` };
  }
}

/**
 * `onChanged` is not picked, because the forms report a success through `writes`, which calls it.
 */
type SheetFormProps = Pick<BranchWritesProps, "branches" | "businessId" | "onAnswer"> & { subject: BranchSheet; writes: BranchWrites };

function SheetForm({ subject, writes, ...list }: SheetFormProps) {
  const busy = writes.busyAction !== null;
  const shared = { busy, onCancel: writes.closeSheet };
  // Only the naming forms can drop a failure by editing, since a refused name is no longer the one
  // in the field.
  const naming = { ...shared, error: writes.failure, onEdit: writes.forgetFailure };
  switch (subject.kind) {
    case "add":
      return <BranchNameForm {...naming} label="New branch name" onSubmit={writes.create} />;
    case "rename": {
      const { id, name } = subject.branch;
      // The form knows nothing but the text, so the branch id is bound here.
      return <BranchNameForm {...naming} label={`New name for ${name}`} initial={name} onSubmit={(typed) => writes.rename(id, typed)} />;
    }
    case "move":
      // The move is not part of `busyAction`. `settle` is what joins it to the rest: it closes the
      // sheet that is open by then, clears the shared failure and passes the text on.
      return <MoveMembersForm {...shared} {...list} source={subject.branch} onSaved={writes.settle} />;
    case "deactivate":
      // The sheet stays open while the write runs. Success closes it, and a refusal appears in the
      // bar, next to the button for another try.
      return (
        <>
          <ThemedText kind="body" tone="muted">
            New work stops there. The branch and its history stay, and you can reactivate it here. It is refused while an open cash session, members on roll or
            staff permissions are still attached.
          </ThemedText>
          <PinnedBar>
            <StatusLine tone="danger" message={writes.failure} />
            <ActionPair
              main={
                <ActionButton
                  variant="danger"
                  label={writes.busyAction === "deactivate" ? "Deactivating…" : `Confirm deactivate ${subject.branch.name}`}
                  disabled={busy}
                  onPress={() => writes.deactivate(subject.branch)}
                />
              }
              other={<ActionButton label="Cancel" variant="quiet" disabled={busy} onPress={writes.closeSheet} />}
            />
          </PinnedBar>
        </>
      );
  }
}
