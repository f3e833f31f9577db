import { NotBuiltYet } from "@/ui/not-built-yet";

export function LiveStaffHomeScreen(_props: { businessId?: string }) {
  return <NotBuiltYet title="Today" />;
}
