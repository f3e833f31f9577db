import { NotBuiltYet } from "@/ui/not-built-yet";

export function StaffDetailScreen(_props: { assignmentId: string; businessId?: string }) {
  return <NotBuiltYet title="Staff member" />;
}
