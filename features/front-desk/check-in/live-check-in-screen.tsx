import { NotBuiltYet } from "@/ui/not-built-yet";

export function LiveCheckInScreen(_props: { memberId: string; businessId?: string }) {
  return <NotBuiltYet title="Live check-in" />;
}
