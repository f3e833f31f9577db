/*
 * Decides by role whether the attendance tab shows anything, then gathers the data of the day
 * view. The hooks sit in the inner component, so none of them runs for a role that may not read
 * visits. The day view is rendered only with at least one branch in hand.
 */
import { gymApi } from "@/api/gym-api";
import type { StaffRole } from "@/features/frame/role-rights";
import { EmptyState, NoAccessState } from "@/ui/blocks/state-panels";
import { OnlineGate } from "@/ui/loading/online-gate";
import { AttendanceDay } from "./attendance-day";
import { attendanceCapabilities } from "./attendance-rights";
import { useBranchHistory } from "./use-branch-history";
import { useVisitContext } from "./use-visit-context";

type AttendanceSectionProps = { accountId: string; businessId: string; role: StaffRole };

/** The tab's body for one gym. */
export function AttendanceSection(props: AttendanceSectionProps) {
  return attendanceCapabilities(props.role).readVisits ? <BranchDays {...props} /> : <NoAccessState section="Attendance" />;
}

function BranchDays({ accountId, businessId, role }: AttendanceSectionProps) {
  const api = gymApi(businessId);
  const { query, branches } = useBranchHistory(businessId);
  const own = useVisitContext(api, businessId);
  // Tests for the list itself, not for the query's status, so branches that are there stay in view
  // whatever the status says.
  if (!branches) {
    return (
      <OnlineGate state={query} what="branches" section="Attendance">
        {() => null}
      </OnlineGate>
    );
  }
  if (branches.length === 0) return <EmptyState title="No branches" detail="This gym has no branch to show attendance for yet." />;
  return <AttendanceDay accountId={accountId} api={api} branches={branches} businessId={businessId} role={role} {...own} />;
}
