/*
 * Picks the body of the team page by the role the shell hands down: an owner gets the full team
 * section, anyone else the invitation section, which also receives the role.
 */
import { OnlineTabShell } from "@/features/shell/online-tab-shell";
import { InviteOnlySection } from "@/features/team/invitations/invite-only-section";
import { OwnerTeamSection } from "./owner-team-section";

/** `businessId` is read by the shell. */
export function TeamScreen(_props: { businessId?: string }) {
  return (
    <OnlineTabShell title="Team & branches" intro="Roster, branches and permissions for this gym.">
      {({ businessId, role }) => (role === "owner" ? <OwnerTeamSection businessId={businessId} /> : <InviteOnlySection businessId={businessId} role={role} />)}
    </OnlineTabShell>
  );
}
