/*
 * Shows a member's name, phone, email and, for some roles, home branch in a sheet for editing. The
 * sheet gets the visibility, and the form inside gets all the rest. The form keeps no state
 * itself: fields send their changes to the edit hook and draw the draft, busy flag and status it
 * returns.
 */
import type { StaffRole } from "@/features/frame/role-rights";
import { ActionButton } from "@/ui/blocks/action-button";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { BranchChoice } from "@/ui/forms/branch-choice";
import { Field } from "@/ui/forms/field";
import { FormSheet } from "@/ui/forms/form-sheet";
import type { EditedMember } from "./member-changes";
import { useMemberEdit } from "./use-member-edit";

type MemberEditModalProps = {
  branches: readonly { id: string; name: string }[];
  businessId: string;
  member: EditedMember;
  role: StaffRole | null;
  visible: boolean;
  onClose: () => void;
};

export function MemberEditModal({ visible, ...form }: MemberEditModalProps) {
  return (
    <FormSheet visible={visible} title="Edit member" closeLabel="Cancel" onClose={form.onClose}>
      {/* Built at each opening: a name from the last one would overwrite another desk's change. */}
      <EditForm {...form} />
    </FormSheet>
  );
}

/**
 * `facts` carries the gym, the member and `onClose` straight on to the hook.
 */
function EditForm({ branches, role, ...facts }: Omit<MemberEditModalProps, "visible">) {
  // A null role counts as not allowed.
  const mayMove = role === "owner" || role === "admin";
  // `mayMove` works in two places: here it hides the branch choice, and in the hook it keeps a
  // branch out of what is sent.
  const { draft, change, busy, status, submit } = useMemberEdit({ ...facts, mayMove });
  return (
    <>
      <Field label="Name" value={draft.displayName} autoCapitalize="words" onChangeText={(displayName) => change({ displayName })} />
      <Field label="Phone" value={draft.phone} placeholder="Not recorded" keyboardType="phone-pad" onChangeText={(phone) => change({ phone })} />
      <Field label="Email" value={draft.email} placeholder="Not recorded" keyboardType="email-address" onChangeText={(email) => change({ email })} />
      {mayMove ? (
        <BranchChoice
          ground="background"
          name="Home branch"
          branches={branches}
          selectedId={draft.homeBranchId}
          onSelect={(homeBranchId) => change({ homeBranchId })}
        />
      ) : null}
      <PinnedBar>
        <StatusLine {...status} />
        <ActionButton label={busy ? "Saving…" : "Save changes"} disabled={busy} onPress={submit} />
      </PinnedBar>
    </>
  );
}
