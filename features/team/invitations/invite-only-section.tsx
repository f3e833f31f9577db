/*
 * Gives the invite button to a role that may invite somebody, and the no-access state to the rest.
 * The success text travels from the form through the sheet into the state here, so it stays
 * readable after the sheet is closed.
 */
import { useState } from "react";
import { Panel } from "@/ui/blocks/panel";
import { NoAccessState } from "@/ui/blocks/state-panels";
import { ThemedText } from "@/ui/text/themed-text";
import { invitableRoles } from "./invitation-rules";
import { InviteSheet } from "./invite-sheet";

/** The team screen of everybody but the owner. */
export function InviteOnlySection({ businessId, role }: { businessId: string; role: string }) {
  const [message, setMessage] = useState<string | null>(null);
  // Comes after the hook, since React needs the same hooks in each render.
  if (invitableRoles(role).length === 0) return <NoAccessState section="Team management" />;
  return (
    <Panel title="Team management" info="Admins can invite reception staff. Roster and permission changes stay with the gym owner.">
      <InviteSheet businessId={businessId} inviterRole={role} intro="The invitee receives an email with a single-use link to accept." onInvited={setMessage} />
      {/* The form has announced it. */}
      {message ? (
        <ThemedText kind="body" tone="muted">
          {message}
        </ThemedText>
      ) : null}
    </Panel>
  );
}
