import { OnlineTabShell } from "@/features/shell/online-tab-shell";
import { NotBuiltYet } from "@/ui/blocks/not-built-yet";

export function AnnouncementsScreen(_props: { businessId?: string }) {
  return (
    <OnlineTabShell title="Announcements" intro="Notices to members, with delivery and read counts.">
      {({ businessName }) => <NotBuiltYet title={businessName} />}
    </OnlineTabShell>
  );
}
