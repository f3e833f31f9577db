import { OnlineTabShell } from "@/features/shell/online-tab-shell";
import { NotBuiltYet } from "@/ui/blocks/not-built-yet";

export function FinanceTabScreen(_props: { businessId?: string; section?: string; reportId?: string }) {
  return (
    <OnlineTabShell title="Finance" intro="Reported payments, confirmed money and open obligations.">
      {({ businessName }) => <NotBuiltYet title={businessName} />}
    </OnlineTabShell>
  );
}
