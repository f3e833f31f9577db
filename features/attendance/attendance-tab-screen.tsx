import { OnlineTabShell } from "@/features/shell/online-tab-shell";
import { NotBuiltYet } from "@/ui/blocks/not-built-yet";

export function AttendanceTabScreen(_props: { businessId?: string }) {
  return (
    <OnlineTabShell title="Attendance" intro="Arrivals by branch and day.">
      {({ businessName }) => <NotBuiltYet title={businessName} />}
    </OnlineTabShell>
  );
}
