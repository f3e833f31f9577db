import { NotBuiltYet } from "@/ui/not-built-yet";

export function StaffLoginScreen() {
  return <NotBuiltYet title="Staff sign-in" />;
}
