import { resolveActiveAssignment, teamGrantTargets } from "@/features/team/model/permission-model";
import type { ApplyResults } from "@/features/team/permissions/apply-changes";
import type { Power } from "@/features/team/permissions/permission-plan";
import { usePermissionEdits } from "@/features/team/permissions/use-permission-edits";
import { useStaffPermissions } from "@/features/team/permissions/use-staff-permissions";
import { type Errand, NothingToDo, pickOne, type Trace } from "./errand";
import { openForm } from "./open-form";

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
