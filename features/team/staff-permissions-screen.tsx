import { NotBuiltYet } from "@/ui/not-built-yet";

export function StaffPermissionsScreen(_props: { assignmentId: string; businessId?: string }) {
  return <NotBuiltYet title="Permissions" />;
}
