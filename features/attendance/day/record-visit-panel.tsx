/*
 * Offers the ways to record a visit, while recording nothing itself. Two buttons only navigate,
 * with the gym's id as a route parameter, and scanning is left to its own component, shown only to
 * roles that may use it.
 */
import { useRouter } from "expo-router";
import type { ApiClient } from "@/api/staff-api";
import { PassScanAction } from "@/features/attendance/pass-scan/pass-scan-action";
import { canUsePassScan } from "@/features/attendance/pass-scan/pass-scan-rules";
import type { StaffRole } from "@/features/frame/role-rights";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { Note } from "@/ui/text/note";
import type { AttendanceBranch, VisitContext } from "./attendance-rights";

type RecordVisitPanelProps = {
  accountId: string;
  api: ApiClient;
  branches: readonly AttendanceBranch[];
  branchId: string;
  businessId: string;
  context: VisitContext;
  role: StaffRole;
};

/**
 * The rest object holds api, branches, branchId and context and goes to PassScanAction as it is,
 * so a prop added to the type is passed on too unless it is taken out here.
 */
export function RecordVisitPanel({ accountId, businessId, role, ...scan }: RecordVisitPanelProps) {
  const router = useRouter();
  return (
    <Panel title="Record a visit" info="Check-ins and missed visits are recorded on the member's record, so they keep working offline.">
      <Note text="Check in a member, scan a member pass, or open the QR display." />
      <ActionButton label="Find a member to check in" onPress={() => router.push({ pathname: "/staff/live/members", params: { businessId } })} />
      {canUsePassScan(role) ? <PassScanAction scope={{ accountId, businessId }} {...scan} /> : null}
      <ActionButton variant="quiet" label="Open QR display" onPress={() => router.push({ pathname: "/staff/live/display", params: { businessId } })} />
    </Panel>
  );
}
