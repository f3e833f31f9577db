import { NotBuiltYet } from "@/ui/not-built-yet";

export function FinanceTabScreen(_props: { businessId?: string; section?: string; reportId?: string }) {
  return <NotBuiltYet title="Finance" />;
}
