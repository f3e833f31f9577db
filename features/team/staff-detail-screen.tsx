/*
 * Frames one block, titled with the business name that the shell passes down; the assignment id is
 * not read here.
 */
import { OnlineTabShell } from "@/features/shell/online-tab-shell";
import { NotBuiltYet } from "@/ui/blocks/not-built-yet";

export function StaffDetailScreen(_props: { assignmentId: string; businessId?: string }) {
  return (
    <OnlineTabShell title="Staff member" intro="Access, home branch and the end of this assignment.">
      {({ businessName }) => <NotBuiltYet title={businessName} />}
    </OnlineTabShell>
  );
}
