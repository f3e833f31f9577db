import { NotBuiltYet } from "@/ui/not-built-yet";

export function TeamScreen(_props: { businessId?: string }) {
  return <NotBuiltYet title="Team & branches" />;
}
