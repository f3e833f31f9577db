/*
 * Shows the button that sends or resends a member's invitation, together with whatever stands in
 * its way. The address, connection and member status decide whether sending is possible; the role
 * decides whether the panel appears at all. The hook does the sending and returns the status shown
 * below the button.
 */
import { AlertText } from "@/features/frame/alert-text";
import type { StaffRole } from "@/features/frame/role-rights";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { ThemedText } from "@/ui/text/themed-text";
import { canSendMemberInvite, invitationFailureMessage } from "./invitation-rules";
import { useMemberInvitation } from "./use-member-invitation";

type MemberInvitePanelProps = {
  businessId: string;
  member: { id: string; email: string | null; status: "active" | "archived" };
  role: StaffRole | null;
  online: boolean;
};

const INFO = ["Sends an invitation to the email saved on this member record.", "Sending again replaces the previous link."];

/** Brings a member into the members' own application. */
export function MemberInvitePanel({ businessId, member, role, online }: MemberInvitePanelProps) {
  // An email of nothing but spaces counts as missing.
  const address = member.email?.trim() ?? "";
  const isArchived = member.status !== "active";
  const canSend = online && address !== "" && !isArchived;
  const { sending, status, ask } = useMemberInvitation({ businessId, memberId: member.id, address, canSend });
  // Comes after the hook, which has to run in every render even if the role changes.
  if (!canSendMemberInvite(role)) return null;
  // These add up: an archived member without an email, seen offline, gets three lines. Their texts
  // differ, so each can be its own key.
  const hindrances = [
    online ? null : invitationFailureMessage("offline"),
    address ? null : "Add an email address to send an invitation.",
    isArchived ? invitationFailureMessage("archived") : null,
  ];
  return (
    <Panel title="Member app invitation" info={INFO}>
      {hindrances.map((hindrance) =>
        hindrance ? (
          <ThemedText key={hindrance} kind="label" tone="muted">
            {hindrance}
          </ThemedText>
        ) : null,
      )}
      <ActionButton label={sending ? "Sending…" : "Send or resend invitation"} variant="quiet" disabled={sending || !canSend} onPress={ask} />
      {status ? <AlertText text={status.message} /> : null}
    </Panel>
  );
}
