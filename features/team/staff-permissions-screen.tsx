/*
 * Puts a single block under the permissions heading, titled with the business name from the shell,
 * and leaves the assignment id unread.
 */
import { OnlineTabShell } from "@/features/shell/online-tab-shell";
import { NotBuiltYet } from "@/ui/blocks/not-built-yet";

export function StaffPermissionsScreen(_props: { assignmentId: string; businessId?: string }) {
  return (
    <OnlineTabShell title="Permissions" intro="Attendance, measurements, announcements and finance permissions for this staff member.">
      {({ businessName }) => <NotBuiltYet title={businessName} />}
    </OnlineTabShell>
  );
}
