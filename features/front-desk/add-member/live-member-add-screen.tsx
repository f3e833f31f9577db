import { NotBuiltYet } from "@/ui/not-built-yet";

export function LiveMemberAddScreen(_props: { businessId?: string }) {
  return <NotBuiltYet title="Add a member" />;
}
