/*
 * Draws the fields of one invitation and its send button. useInvite keeps the typed address, the
 * error and success texts and does the sending; the chosen role is kept here and goes along with
 * each send. The keyboard's submit key and the button call the same send.
 */
import { useState } from "react";
import { teamRoleLabel } from "@/features/team/model/permission-model";
import { ActionButton } from "@/ui/blocks/action-button";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { Choices } from "@/ui/forms/choices";
import { Field } from "@/ui/forms/field";
import { invitableRoles } from "./invitation-rules";
import { type InviteProps, useInvite } from "./use-invite";

export function InviteForm({ inviterRole, ...props }: InviteProps & { inviterRole: string }) {
  const { busy, typed, type, error, success, send } = useInvite(props);
  const roles = invitableRoles(inviterRole);
  // Begins with the first role that may be given. Without one it is null: the button stays
  // disabled, and the submit key gets a message instead of an invitation.
  const [role, setRole] = useState(roles[0] ?? null);
  return (
    <>
      <Field
        label="Invitee email"
        value={typed}
        onChangeText={type}
        error={error}
        placeholder="name@example.com"
        keyboardType="email-address"
        editable={!busy}
        onSubmitEditing={() => send(role)}
      />
      <Choices
        ground="background"
        name="Role"
        options={roles.map((value) => ({ value, label: teamRoleLabel(value) }))}
        selected={role}
        disabled={busy}
        onSelect={setRole}
      />
      <PinnedBar>
        <StatusLine message={success} />
        <ActionButton label={busy ? "Sending…" : "Send invitation"} disabled={busy || !typed.trim() || !role} onPress={() => send(role)} />
      </PinnedBar>
    </>
  );
}
