/*
 * Acts out what a manager does to a team: rights, switches, invitations, moves and the end of
 * access. Changes on the permissions page run through changePermissions, which loads the data,
 * stages one edit, applies it and writes to the notebook itself. The other errands leave that to
 * sendPlain and tell it how to read the form's busy state and failure. In a trace, where finds the
 * record and sets gives the values it should hold afterwards.
 */
import { useSave } from "@/data/saves/use-save";
import { invitableRoles } from "@/features/team/invitations/invitation-rules";
import { useInvite } from "@/features/team/invitations/use-invite";
import { resolveActiveAssignment, teamGrantTargets } from "@/features/team/model/permission-model";
import type { ApplyResults } from "@/features/team/permissions/apply-changes";
import type { Power } from "@/features/team/permissions/permission-plan";
import { type PermissionEdits, usePermissionEdits } from "@/features/team/permissions/use-permission-edits";
import { useStaffPermissions } from "@/features/team/permissions/use-staff-permissions";
import { useMeasurementSwitch } from "@/features/team/roster/use-team";
import { canEndAssignment, canMoveAssignment, teamMoveBranchOptions } from "@/features/team/staff/staff-detail-rules";
import { useEndAssignment, useMoveBranch } from "@/features/team/staff/use-assignment-writes";
import { type Errand, NothingToDo, pickOne, type Trace, type Worker } from "./errand";
import { openForm } from "./open-form";
import { sendPlain } from "./plain-form";

const nothing = () => undefined;

/**
 * The kind decides whether a right is sought among the staff capabilities or the finance grants,
 * and which kind of record the trace names.
 */
const POWERS: readonly Power[] = [
  { kind: "staff", capability: "attendance.check_out" },
  { kind: "staff", capability: "attendance.retrospective" },
  { kind: "finance", capability: "finance.cash_session.manage" },
  { kind: "finance", capability: "finance.payment.confirm" },
  { kind: "finance", capability: "finance.claim.submit_self" },
];

/** Gives somebody a right that they lack, or takes one away. */
export const changeRight: Errand = async (worker) => {
  const power = worker.random.pick(POWERS);
  // Taking a right away records who did it, so the worker's own assignment is needed for the
  // trace.
  const own = await worker.read((api) => api.attendanceVisits.context());
  await changePermissions(worker, ({ assignments }) => {
    const { assignmentId } = pickOne(worker, teamGrantTargets(assignments));
    const { staffCapabilities, financeGrants } = resolveActiveAssignment(assignments, assignmentId)!;
    // Only a grant for the whole business counts as held. Somebody who has the right for a single
    // branch is treated as lacking it.
    const held = (power.kind === "staff" ? staffCapabilities : financeGrants).find(
      ({ capability, branchId }) => capability === power.capability && branchId === null,
    );
    // The same toggle gives or takes, so the trace must follow what is held now. A held grant is
    // found by its id, with the worker's assignment as the one that revoked it; otherwise a new
    // grant with no branch is expected.
    const where = held ? { id: held.id, revokedByAssignmentId: own.assignmentId } : { assignmentId, capability: power.capability, branchId: null };
    return { assignmentId, stage: ({ toggle }) => toggle(power), trace: { kind: power.kind === "staff" ? "staffGrants" : "financeGrants", where } };
  });
};

export const allowAnnouncements: Errand = (worker) =>
  changePermissions(worker, ({ announcements }) => {
    const { assignmentId, canSend } = pickOne(worker, announcements);
    // The row exists before and after, so the trace gives its id and the flipped value: canSend
    // true now means false is expected.
    const trace = { kind: "announcementPermissions", where: { id: assignmentId }, sets: { canSend: !canSend } };
    return { assignmentId, stage: ({ toggleSwitch }) => toggleSwitch("announcement"), trace };
  });

type Permissions = NonNullable<ReturnType<typeof useStaffPermissions>["data"]>;
/**
 * The stage function only marks the edit on the page; nothing is sent until changePermissions
 * applies it.
 */
type Change = { assignmentId: string; stage: (edits: PermissionEdits) => void; trace: Trace };

/**
 * The choose callback turns the loaded permissions into one edit and its trace. It runs before the
 * notebook entry begins, so an errand with nothing to do leaves no entry behind.
 */
async function changePermissions({ context: { businessId }, mark, notebook }: Worker, choose: (permissions: Permissions) => Change): Promise<void> {
  const permissions = await openForm(() => useStaffPermissions(businessId));
  // Waiting ends on failure as well as on success, so the data may still be missing afterwards.
  const { data } = await permissions.until(({ status }) => status !== "loading");
  if (!data) throw new NothingToDo();
  const { assignments, branches, measurements, announcements } = data;
  const { assignmentId, stage, trace } = choose(data);
  const assignment = resolveActiveAssignment(assignments, assignmentId)!;

  let results: ApplyResults | undefined;
  // Somebody without a row in either list starts with that switch off.
  const switches = {
    measurement: measurements.find((row) => row.assignmentId === assignmentId)?.canRecord ?? false,
    announcement: announcements.find((row) => row.assignmentId === assignmentId)?.canSend ?? false,
  };
  const page = await openForm(() =>
    usePermissionEdits({
      businessId,
      assignment,
      branches,
      switches,
      saving: useSave({ title: "Permissions" }),
      onResults: (shown) => {
        results = shown;
      },
    }),
  );
  const { plan, switchChanges } = await page.act(stage);
  // Not every role may hold every power.
  if (plan.calls.length + switchChanges.length === 0) throw new NothingToDo();
  // The entry is opened before anything is sent, so that a write that goes out has its trace noted
  // already.
  notebook.begins(mark, trace);
  await page.act(({ apply }) => apply());
  // Both conditions matter: the results come through a callback, and the page may still be
  // applying when they arrive.
  await page.until(({ isApplying }) => results && !isApplying);
  // One edit was staged, so the first line is the one that tells its outcome.
  const { outcome, detail } = results!.lines[0]!;
  // "already" and "unknown" both end as "given up", since neither shows that this worker's write
  // was the one that took effect. Without a detail, the outcome word itself is noted.
  notebook.told(mark, ({ applied: "recorded", already: "given up", refused: "refused", unknown: "given up" } as const)[outcome], detail ?? outcome);
  for (const { close } of [permissions, page]) close();
}

export const inviteStaff: Errand = async (worker) => {
  const { businessId, role } = worker.context;
  const [invited] = invitableRoles(role);
  // The first role on offer is used; a worker whose role may invite nobody has nothing to do.
  if (!invited) throw new NothingToDo();
  // The mark makes the address unique to this errand: "Ada 7" gives "ada7" before the at sign. The
  // trace looks for this same lower-case text.
  const email = `${worker.mark.replace(" ", "").toLowerCase()}@tovrek.test`;
  await sendPlain(worker, {
    use: (onInvited) => useInvite({ businessId, onInvited, onBusyChange: nothing }),
    fill: [({ type }) => type(email)],
    press: [({ send }) => send(invited)],
    isBusy: ({ busy }) => busy,
    failure: ({ error }) => error,
    trace: { kind: "staffInvitations", where: { email } },
  });
};

export const allowMeasurements: Errand = async (worker) => {
  const { businessId } = worker.context;
  const { permissions } = await worker.read((api) => api.measurementPermissions.list());
  const row = pickOne(worker, permissions);
  await sendPlain(worker, {
    // This hook is given no callback for success, so a status in the muted tone is taken as the
    // sign. The check runs on each render and may therefore report more than once.
    use: (onChanged) => {
      const form = useMeasurementSwitch({ businessId, rows: permissions });
      if (form.status?.tone === "muted") onChanged();
      return form;
    },
    press: [({ change }) => change(row)],
    isBusy: ({ busy }) => busy,
    failure: ({ status }) => status?.message ?? "",
    trace: { kind: "staffAssignments", where: { id: row.assignmentId }, sets: { mayRecordMeasurements: !row.canRecord } },
  });
};

export const moveStaff: Errand = async (worker) => {
  const { assignments } = await worker.read((api) => api.teamStaff.list());
  const { branches } = await worker.read((api) => api.branches.manage());
  const assignment = pickOne(worker, assignments.filter(canMoveAssignment));
  // The options depend on the chosen assignment, so it must be picked first. The branch chosen
  // here goes to the hook, the press and the trace alike.
  const { id: homeBranchId } = pickOne(worker, teamMoveBranchOptions(assignment, branches));
  await sendPlain(worker, {
    use: (onSaved) => useMoveBranch({ ...worker.context, assignment, branches, onSaved, onBusyChange: nothing, amend: nothing }, assignment, homeBranchId),
    press: [({ move }) => move(homeBranchId, worker.mark)],
    isBusy: ({ busy }) => busy,
    failure: ({ status }) => status?.message ?? "",
    trace: { kind: "staffAssignments", where: { id: assignment.assignmentId }, sets: { homeBranchId } },
  });
};

/** Ends the access of a receptionist, who gets it back before the week ends. */
export const endAccess: Errand = async (worker) => {
  const { businessId } = worker.context;
  const { assignments } = await worker.read((api) => api.teamStaff.list());
  // The general rule for ending an assignment is narrowed to the reception role, so managers and
  // others keep their access.
  const assignment = pickOne(
    worker,
    assignments.filter((one) => canEndAssignment(one) && one.role === "reception"),
  );
  // The mark is given as the reason for ending, so the trace finds this ending and not merely the
  // assignment.
  await sendPlain(worker, {
    use: (onSaved) => useEndAssignment({ businessId, assignment, onSaved, onBusyChange: nothing, amend: nothing }),
    press: [({ end }) => end(worker.mark)],
    isBusy: ({ busy }) => busy,
    failure: ({ status }) => status?.message ?? "",
    trace: { kind: "staffAssignments", where: { id: assignment.assignmentId, endReason: worker.mark } },
  });
};
