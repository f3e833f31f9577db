import { NotBuiltYet } from "@/ui/not-built-yet";

export function MoreTabScreen(_props: { businessId?: string }) {
  return <NotBuiltYet title="More" />;
}
