/*
 * Adds, renames, closes, reopens and empties branches through the hooks of the team screens. The
 * single-branch errands only plan: from the current list they choose what to press and which trace
 * to give, and sendBranch does the reading and sending. Emptying a branch moves members and uses
 * another hook, so it sends for itself.
 */
import { branchMoveTargets, type ManagedBranch } from "@/features/team/branches/branch-rules";
import { type BranchWrites, useBranchWrites } from "@/features/team/branches/use-branch-writes";
import { useMemberMove } from "@/features/team/branches/use-member-move";
import { type Errand, pickOne, type Trace, type Worker } from "./errand";
import { sendPlain } from "./plain-form";

/**
 * Stands in for the answer callback, which the hooks ask for and the errands do not need.
 */
const nothing = () => undefined;

/** By their names they are known at the end of the week. */
const isFromBefore = ({ name }: ManagedBranch) => !name.startsWith("Errand");

export const addBranch: Errand = (worker) =>
  sendBranch(worker, () => ({ press: ({ create }) => create(worker.mark), trace: { kind: "branches", where: { name: worker.mark } } }));

export const renameBranch: Errand = (worker) =>
  sendBranch(worker, (branches) => {
    const { id } = pickOne(worker, branches.filter(isFromBefore));
    // The new name begins with "Branch", so a renamed branch still counts as one from before and
    // can be chosen again.
    return { press: ({ rename }) => rename(id, `Branch ${worker.mark}`), trace: { kind: "branches", where: { id }, sets: { name: `Branch ${worker.mark}` } } };
  });

/** One stays open for the desk. */
export const closeOrOpenBranch: Errand = (worker) =>
  sendBranch(worker, (branches) => {
    const branch = pickOne(worker, branches);
    // Settled once, so that the button and the expected status agree: an active branch is
    // deactivated and expected as "deactivated", any other is reactivated and expected as
    // "active".
    const isActive = branch.status === "active";
    return {
      press: ({ deactivate, reactivate }) => (isActive ? deactivate : reactivate)(branch),
      trace: { kind: "branches", where: { id: branch.id }, sets: { status: isActive ? "deactivated" : "active" } },
    };
  });

export const emptyBranch: Errand = async (worker) => {
  const { read, context } = worker;
  const { branches } = await read((api) => api.branches.manage());
  const source = pickOne(
    worker,
    branches.filter(({ activeMemberCount }) => activeMemberCount > 0),
  );
  const { id: homeBranchId } = pickOne(worker, branchMoveTargets(branches, source.id));
  // Read before the move, because afterwards these members are no longer listed under the source.
  const { members } = await read((api) => api.members.list({ homeBranchId: source.id, status: "active" }));
  // One trace for each member, nested below into a single one: A, B and C become C with B with A.
  // That reduction has no start value and throws on an empty list, so it relies on the source
  // having active members.
  const moves = members.map(({ id }): Trace => ({ kind: "members", where: { id }, sets: { homeBranchId } }));
  await sendPlain(worker, {
    use: (onSaved) => useMemberMove({ businessId: context.businessId, source, branches, onAnswer: nothing, onSaved }),
    fill: [({ setTarget }) => setTarget(homeBranchId)],
    press: [({ move }) => move()],
    isBusy: ({ isMoving }) => isMoving,
    // Any message counts as a failure here, whatever its tone.
    failure: ({ status }) => status?.message ?? "",
    trace: moves.reduce((others, move) => ({ ...move, with: others })),
    isAlone: true,
  });
};

/**
 * Press and trace are chosen together, so that both speak of the same branch and the same values.
 */
type Write = { press: (writes: BranchWrites) => unknown; trace: Trace };

/**
 * The list is read once and goes to both the plan and the hook, so the branch that was picked is
 * one the hook knows.
 */
async function sendBranch(worker: Worker, plan: (branches: readonly ManagedBranch[]) => Write): Promise<void> {
  const { businessId } = worker.context;
  const { branches } = await worker.read((api) => api.branches.manage());
  const { press, trace } = plan(branches);
  await sendPlain(worker, {
    use: (onChanged) => useBranchWrites({ branches, businessId, onAnswer: nothing, onChanged }),
    press: [press],
    isBusy: ({ busyAction }) => busyAction !== null,
    failure: ({ failure }) => failure ?? "",
    trace,
  });
}
