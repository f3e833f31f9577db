/*
 * Lets owners alone reach the permissions of one assignment; any other role gets the no-access
 * panel, and the section with its reads is not mounted at all.
 */
import { OnlineTabShell } from "@/features/shell/online-tab-shell";
import { NoAccessState } from "@/ui/blocks/state-panels";
import { StaffPermissionsSection } from "./staff-permissions-section";

/** `businessId` is read by the shell. */
type StaffPermissionsScreenProps = { assignmentId: string; businessId?: string };

/**
 * The business passed on is the one the shell hands to its child function, not the prop of the
 * same name, which is left unread here.
 */
export function StaffPermissionsScreen({ assignmentId }: StaffPermissionsScreenProps) {
  return (
    <OnlineTabShell title="Permissions" intro="Attendance, measurements, announcements and finance permissions for this staff member.">
      {({ businessId, role }) =>
        role === "owner" ? <StaffPermissionsSection assignmentId={assignmentId} businessId={businessId} /> : <NoAccessState section="Team management" />
      }
    </OnlineTabShell>
  );
}
