import { NotBuiltYet } from "@/ui/not-built-yet";

export function AttendanceTabScreen(_props: { businessId?: string }) {
  return <NotBuiltYet title="Attendance" />;
}
