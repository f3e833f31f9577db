import { OnlineTabShell } from "@/features/shell/online-tab-shell";
import { NotBuiltYet } from "@/ui/blocks/not-built-yet";

export function SettingsScreen(_props: { businessId?: string }) {
  return (
    <OnlineTabShell title="Settings" intro="Profile, payments, tax and operating settings.">
      {({ businessName }) => <NotBuiltYet title={businessName} />}
    </OnlineTabShell>
  );
}
