import { OnlineTabShell } from "@/features/shell/online-tab-shell";
import { NotBuiltYet } from "@/ui/blocks/not-built-yet";

export function NotificationsScreen(_props: { businessId?: string }) {
  return (
    <OnlineTabShell title="Notifications" intro="What needs your attention at this gym.">
      {({ businessName }) => <NotBuiltYet title={businessName} />}
    </OnlineTabShell>
  );
}
