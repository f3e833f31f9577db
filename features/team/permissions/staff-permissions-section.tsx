/*
 * Loads the data for one staff member, passes it to the permissions body and shows the results of
 * the latest run below. The save state and the results live here, outside the gate, so they do not
 * depend on the body staying mounted. A finished run comes up through the results callback and
 * raises a counter that serves as the panel's key, so each run gets a new panel. Dismissing clears
 * the results but keeps the counter: after run 1 is dismissed, the next run is still number 2.
 */
import { useState } from "react";
import { useSave } from "@/data/saves/use-save";
import { resolveActiveAssignment } from "@/features/team/model/permission-model";
import { useBackToRoster } from "@/features/team/use-back-to-roster";
import { EmptyState } from "@/ui/blocks/state-panels";
import { OnlineGate } from "@/ui/loading/online-gate";
import type { ApplyResults } from "./apply-changes";
import { ApplyResultsPanel } from "./apply-results-panel";
import { PermissionsBody } from "./permissions-body";
import { useStaffPermissions } from "./use-staff-permissions";

export function StaffPermissionsSection({ assignmentId, businessId }: { assignmentId: string; businessId: string }) {
  const query = useStaffPermissions(businessId);
  // Created above the gate because a run goes on after its calls are sent: it still waits for the
  // fresh read, and that read may fail and remove the body.
  const saving = useSave({ title: "Permissions" });
  // Outside the gate: what became of a run stays in view when the page goes.
  const [run, setRun] = useState<{ count: number; results: ApplyResults | null }>({ count: 0, results: null });
  const backToRoster = useBackToRoster(businessId);
  return (
    <>
      <OnlineGate state={query} what="this staff member's permissions" section="Team management">
        {({ assignments, branches, financeGrants, measurements, announcements }) => {
          // Looked up again in whatever was read last, so an assignment that is no longer active
          // gives way to the notice below. In the lists for the two switches, a missing row counts
          // as not allowed.
          const assignment = resolveActiveAssignment(assignments, assignmentId);
          if (!assignment) return <EmptyState title="This assignment is not active" detail="Permissions can only change for an active staff member." />;
          return (
            <PermissionsBody
              businessId={businessId}
              assignment={assignment}
              branches={branches}
              financeGrants={financeGrants}
              measurementCanRecord={measurements.find((row) => row.assignmentId === assignmentId)?.canRecord ?? false}
              announcementCanSend={announcements.find((row) => row.assignmentId === assignmentId)?.canSend ?? false}
              saving={saving}
              onResults={(results) => setRun(({ count }) => ({ count: count + 1, results }))}
            />
          );
        }}
      </OnlineGate>
      {run.results ? (
        <ApplyResultsPanel key={run.count} results={run.results} onDismiss={() => setRun({ ...run, results: null })} onBack={backToRoster} />
      ) : null}
    </>
  );
}
