/*
 * Lists the invitations it is given and puts the invite button below them, also when the list is
 * empty. It keeps no state: the success text goes straight to the caller, who has to pass a new
 * list before a fresh invitation shows up.
 */
import { SettingRow } from "@/features/settings/setting-row";
import { teamRoleLabel } from "@/features/team/model/permission-model";
import { Panel } from "@/ui/blocks/panel";
import { Pill } from "@/ui/blocks/status-chip";
import { formatDateTime } from "@/ui/text/display-dates";
import { ThemedText } from "@/ui/text/themed-text";
import { InviteSheet } from "./invite-sheet";

/**
 * The id is the row's key, so it has to be unique within the list.
 */
type PendingInvitation = { id: string; email: string; role: string; expiresAt: string };

type PendingInvitationsPanelProps = { invitations: readonly PendingInvitation[]; businessId: string; onInvited: (text: string) => void };

/**
 * The sheet gets the fixed inviter role "owner", so the roles on offer are an owner's. Who may see
 * the panel is up to the caller.
 */
export function PendingInvitationsPanel({ invitations, businessId, onInvited }: PendingInvitationsPanelProps) {
  return (
    <Panel title="Pending invitations" info="An invitation is a single-use email link. A new invitation for the same address replaces the old one.">
      {invitations.length === 0 ? (
        <ThemedText kind="body" tone="muted">
          No invitation is waiting to be accepted.
        </ThemedText>
      ) : (
        invitations.map(({ id, email, role, expiresAt }) => (
          <SettingRow key={id} title={email} detail={`Expires ${formatDateTime(expiresAt)}`} pill={<Pill label={teamRoleLabel(role)} tone="info" />} />
        ))
      )}
      <InviteSheet
        businessId={businessId}
        inviterRole="owner"
        intro="The invitee receives an email with a single-use link to accept. A new invitation replaces an old one for the same address."
        onInvited={onInvited}
      />
    </Panel>
  );
}
