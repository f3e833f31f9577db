/*
 * Puts the settings section inside the online tab shell, which supplies the account, gym and role.
 */
import { OnlineTabShell } from "@/features/shell/online-tab-shell";
import { SettingsSection } from "./settings-section";

/**
 * The props are ignored; the gym comes from the shell.
 */
export function SettingsScreen(_props: { businessId?: string }) {
  return (
    <OnlineTabShell title="Settings" intro="Profile, payments, tax and operating settings.">
      {({ accountId, businessId, role }) => <SettingsSection accountId={accountId} businessId={businessId} role={role} />}
    </OnlineTabShell>
  );
}
