import { NotBuiltYet } from "@/ui/not-built-yet";

export function LivePaymentRecordScreen(_props: { businessId?: string; memberId?: string; memberLabel?: string }) {
  return <NotBuiltYet title="Record payment" />;
}
