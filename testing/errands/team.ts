import { invitableRoles } from "@/features/team/invitations/invitation-rules";
import { useInvite } from "@/features/team/invitations/use-invite";
import { resolveActiveAssignment, teamGrantTargets } from "@/features/team/model/permission-model";
import type { ApplyResults } from "@/features/team/permissions/apply-changes";
import type { Power } from "@/features/team/permissions/permission-plan";
import { usePermissionEdits } from "@/features/team/permissions/use-permission-edits";
import { useStaffPermissions } from "@/features/team/permissions/use-staff-permissions";
import { useMeasurementSwitch } from "@/features/team/roster/use-team";
import { canMoveAssignment, teamMoveBranchOptions } from "@/features/team/staff/staff-detail-rules";
import { useMoveBranch } from "@/features/team/staff/use-assignment-writes";
import { type Errand, NothingToDo, pickOne, type Trace } from "./errand";
import { openForm } from "./open-form";
import { sendPlain } from "./plain-form";

const POWERS: readonly Power[] = [
  { kind: "staff", capability: "attendance.check_out" },
  { kind: "staff", capability: "attendance.retrospective" },
  { kind: "finance", capability: "finance.cash_session.manage" },
  { kind: "finance", capability: "finance.payment.confirm" },
  { kind: "finance", capability: "finance.claim.submit_self" },
];

/** Gives somebody a right that they lack, or takes one away. */
export const changeRight: Errand = async (worker) => {
  const { context, random, mark, notebook, read } = worker;
  const { businessId } = context;
  const own = await read((api) => api.attendanceVisits.context());
  const permissions = await openForm(() => useStaffPermissions(businessId));
  const { data } = await permissions.until(({ status }) => status !== "loading");
  if (!data) throw new NothingToDo();
  const { assignments, branches } = data;
  const { assignmentId } = pickOne(worker, teamGrantTargets(assignments));
  const assignment = resolveActiveAssignment(assignments, assignmentId)!;
  const power = random.pick(POWERS);

  let results: ApplyResults | undefined;
  const switches = { measurement: false, announcement: false };
  const page = await openForm(() =>
    usePermissionEdits({
      businessId,
      assignment,
      branches,
      switches,
      onReload: permissions.read().reload,
      onResults: (shown) => {
        results = shown;
      },
    }),
  );
  const held = (power.kind === "staff" ? assignment.staffCapabilities : assignment.financeGrants).find(
    ({ capability, branchId }) => capability === power.capability && branchId === null,
  );
  const kind = power.kind === "staff" ? "staffGrants" : "financeGrants";
  const where = held ? { id: held.id, revokedByAssignmentId: own.assignmentId } : { assignmentId, capability: power.capability, branchId: null };
  const { plan } = await page.act(({ toggle }) => toggle(power));
  // Not every role may hold every power.
  if (plan.calls.length === 0) throw new NothingToDo();
  notebook.begins(mark, { kind, where } satisfies Trace);
  await page.act(({ apply }) => apply());
  await page.until(({ isApplying }) => results && !isApplying);
  const { outcome, detail } = results!.lines[0]!;
  notebook.told(mark, ({ applied: "recorded", already: "given up", refused: "refused", unknown: "given up" } as const)[outcome], detail ?? outcome);
  for (const { close } of [permissions, page]) close();
};

export const inviteStaff: Errand = async (worker) => {
  const { businessId, role } = worker.context;
  const [invited] = invitableRoles(role);
  if (!invited) throw new NothingToDo();
  const email = `${worker.mark.replace(" ", "").toLowerCase()}@tovrek.test`;
  await sendPlain(worker, {
    use: (onInvited) => useInvite({ businessId, onInvited, onBusyChange: () => undefined }),
    fill: [({ type }) => type(email)],
    press: [({ send }) => send(invited)],
    isBusy: ({ busy }) => busy,
    failure: ({ error }) => error ?? "",
    trace: { kind: "staffInvitations", where: { email } },
  });
};

export const allowMeasurements: Errand = async (worker) => {
  const { businessId } = worker.context;
  const { permissions } = await worker.read((api) => api.measurementPermissions.list());
  const row = pickOne(worker, permissions);
  await sendPlain(worker, {
    use: (onChanged) => useMeasurementSwitch({ businessId, onChanged }),
    press: [({ change }) => change(row)],
    isBusy: ({ busy }) => busy,
    failure: ({ failure }) => failure ?? "",
    trace: { kind: "staffAssignments", where: { id: row.assignmentId }, sets: { mayRecordMeasurements: !row.canRecord } },
  });
};

export const moveStaff: Errand = async (worker) => {
  const { assignments } = await worker.read((api) => api.teamStaff.list());
  const { branches } = await worker.read((api) => api.branches.manage());
  const assignment = pickOne(worker, assignments.filter(canMoveAssignment));
  const { id: homeBranchId } = pickOne(worker, teamMoveBranchOptions(assignment, branches));
  await sendPlain(worker, {
    use: (onSaved) => useMoveBranch({ ...worker.context, assignment, branches, onSaved, onBusyChange: () => undefined }),
    press: [({ move }) => move(homeBranchId, worker.mark)],
    isBusy: ({ busy }) => busy,
    failure: ({ error }) => error ?? "",
    trace: { kind: "staffAssignments", where: { id: assignment.assignmentId }, sets: { homeBranchId } },
  });
};
