/*
 * Fills the "More" tab of the online shell with a placeholder block titled with the name of the
 * business that the shell hands over.
 */
import { OnlineTabShell } from "@/features/shell/online-tab-shell";
import { NotBuiltYet } from "@/ui/blocks/not-built-yet";

export function MoreTabScreen(_props: { businessId?: string }) {
  return (
    <OnlineTabShell title="More" intro="Your team, gym settings and plans.">
      {({ businessName }) => <NotBuiltYet title={businessName} />}
    </OnlineTabShell>
  );
}
