/*
 * Draws the tab's shell around a placeholder, whose title is the business name the shell hands to
 * its child function.
 */
import { OnlineTabShell } from "@/features/shell/online-tab-shell";
import { NotBuiltYet } from "@/ui/blocks/not-built-yet";

export function TeamScreen(_props: { businessId?: string }) {
  return (
    <OnlineTabShell title="Team & branches" intro="Roster, branches and permissions for this gym.">
      {({ businessName }) => <NotBuiltYet title={businessName} />}
    </OnlineTabShell>
  );
}
