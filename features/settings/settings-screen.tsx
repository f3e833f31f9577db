import { NotBuiltYet } from "@/ui/not-built-yet";

export function SettingsScreen(_props: { businessId?: string }) {
  return <NotBuiltYet title="Settings" />;
}
