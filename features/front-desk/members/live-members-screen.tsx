import { NotBuiltYet } from "@/ui/not-built-yet";

export function LiveMembersScreen(_props: { businessId?: string; segment?: string }) {
  return <NotBuiltYet title="Members" />;
}
