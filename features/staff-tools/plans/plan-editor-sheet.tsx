/*
 * Chooses which step of editing a plan the sheet shows. `usePlanEditor` holds the state, and each
 * step gets the same `editor`, so moving between them keeps one draft. A held save comes before
 * everything else, then a reviewed draft that still validates, then the fields.
 */
import { FormSheet } from "@/ui/forms/form-sheet";
import { type BranchName, validatePlanDraft } from "./membership-plan-rules";
import { PlanFields } from "./plan-fields";
import { HeldSave, PlanReview } from "./plan-review";
import { type PlanEditorOptions, usePlanEditor } from "./use-plan-editor";

/**
 * Options meant for the hook come in with the sheet's own props and are passed on whole.
 */
type PlanEditorSheetProps = PlanEditorOptions & {
  visible: boolean;
  onClose: () => void;
  branches: readonly { id: string; name: string }[];
  nameOf: BranchName;
  /** Whether plans of this gym may cover some branches only. */
  editScope: boolean;
};

/** The fields, then what they change, and in place of both a save whose outcome is unknown. */
export function PlanEditorSheet({ visible, onClose, branches, nameOf, editScope, ...options }: PlanEditorSheetProps) {
  const { plan } = options;
  const editor = usePlanEditor(options);
  const { held, reviewed, currency } = editor;
  // The reviewed draft is checked again on each render, in the editor's currency. If it no longer
  // passes, the sheet falls back to the fields, where the faults are shown.
  const check = reviewed && validatePlanDraft(reviewed, currency);
  return (
    <FormSheet visible={visible} title={plan ? `Edit ${plan.label}` : "New named plan"} busy={editor.busy} onClose={onClose}>
      {held ? (
        <HeldSave editor={editor} body={held.payload} plan={plan} currency={currency} nameOf={nameOf} />
      ) : check?.ok ? (
        <PlanReview editor={editor} payload={check.payload} plan={plan} currency={currency} nameOf={nameOf} />
      ) : (
        <PlanFields editor={editor} isNew={plan === null} currency={currency} branches={branches} editScope={editScope} />
      )}
    </FormSheet>
  );
}
