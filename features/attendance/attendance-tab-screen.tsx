/*
 * Renders the attendance section inside the tab shell, which hands account, business and role to
 * its child function; the screen's own props go unread.
 */
import { AttendanceSection } from "@/features/attendance/day/attendance-section";
import { OnlineTabShell } from "@/features/shell/online-tab-shell";

export function AttendanceTabScreen(_props: { businessId?: string }) {
  return (
    <OnlineTabShell kind="list" title="Attendance" intro="Arrivals by branch and day.">
      {({ accountId, businessId, role }) => <AttendanceSection accountId={accountId} businessId={businessId} role={role} />}
    </OnlineTabShell>
  );
}
