import { OnlineTabShell } from "@/features/shell/online-tab-shell";
import { NotBuiltYet } from "@/ui/blocks/not-built-yet";

export function PlansScreen(_props: { businessId?: string }) {
  return (
    <OnlineTabShell title="Membership plans" intro="Prices and branch coverage for your plans.">
      {({ businessName }) => <NotBuiltYet title={businessName} />}
    </OnlineTabShell>
  );
}
