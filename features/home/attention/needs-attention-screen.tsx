import { NotBuiltYet } from "@/ui/not-built-yet";

export function NeedsAttentionScreen(_props: { businessId?: string }) {
  return <NotBuiltYet title="Needs attention" />;
}
