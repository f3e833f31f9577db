import { NotBuiltYet } from "@/ui/not-built-yet";

export function LiveMemberDetailScreen(_props: { memberId: string; businessId?: string }) {
  return <NotBuiltYet title="Member record" />;
}
