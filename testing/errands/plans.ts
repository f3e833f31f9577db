/*
 * Edits membership plans and flips what is on offer, through the hooks of the plan screens, with
 * sendPlain doing the filling, pressing and noting. Saving a plan has three steps, edit, review
 * and confirm, and may first meet an earlier save of unknown outcome. The two switches share
 * sendSwitch, which sends them alone, without the worker's meanwhile, because their traces rest on
 * the value read just before.
 */
import { usePlanEditor } from "@/features/staff-tools/plans/use-plan-editor";
import { usePlans } from "@/features/staff-tools/plans/use-plans";
import { type Errand, NothingToDo, pickOne, requireOwner, type Trace, type Worker } from "./errand";
import { sendPlain } from "./plain-form";

export const savePlan: Errand = async (worker) => {
  const { random, mark, amount, read } = worker;
  const context = requireOwner(worker);
  const list = await read((api) => api.membershipPlans.list());
  // A null plan makes a new one, labelled with the mark; otherwise an existing plan keeps its
  // label and gets a new price.
  const plan = random.chance(0.3) ? null : random.pick(list.plans);
  const isLeftForRetry = random.chance(0.5);
  let isRetried = false;
  await sendPlain(worker, {
    use: (onSaved) => usePlanEditor({ ...context, plan, list, onRevision: () => undefined, onSaved }),
    // An earlier save of unknown outcome stands in place of the fields.
    fill: [
      ({ held, retry, discard }) => {
        // Remembered for the next hand: after a retry the form has dealt with the earlier save, so
        // this errand stops with NothingToDo. As sendPlain begins the notebook entry after the
        // fill, no entry is left open for this mark.
        isRetried = held !== null && isLeftForRetry;
        if (held) (isRetried ? retry : discard)();
      },
      ({ edit }) => {
        if (isRetried) throw new NothingToDo();
        edit({ label: plan?.label ?? mark, priceText: amount, reasonText: mark });
      },
      ({ review }) => review(),
    ],
    press: [({ held, retry, confirm }) => (held ? retry : confirm)()],
    // sendPlain waits for this to turn false before it reads the message, so the outcome is not
    // taken from a save under way.
    isBusy: ({ busy }) => busy,
    failure: ({ message }) => message ?? "",
    trace: { kind: "planRevisions", where: { reason: mark } },
  });
};

export const switchOffer: Errand = async (worker) => {
  const { plans } = await worker.read((api) => api.membershipPlans.list());
  const plan = pickOne(
    worker,
    plans.filter(({ state }) => state === "configured"),
  );
  const { planId, offered } = plan;
  await sendSwitch(worker, {
    press: (form) => form.switchOffer(plan),
    trace: { kind: "planRevisions", where: { planId, offered: !offered, reason: null } },
  });
};

export const switchBranchPlans: Errand = async (worker) => {
  const { branchPlansEnabled } = await worker.read((api) => api.membershipPlans.list());
  await sendSwitch(worker, {
    // The hook is given the value as read, while the trace holds its opposite: true goes in, and
    // false is looked for.
    press: (form) => form.switchBranchPlans(branchPlansEnabled),
    trace: { kind: "gyms", where: { id: worker.context.businessId }, sets: { branchPlansEnabled: !branchPlansEnabled } },
  });
};

async function sendSwitch(worker: Worker, { press, trace }: { press: (plans: ReturnType<typeof usePlans>) => unknown; trace: Trace }): Promise<void> {
  const owner = requireOwner(worker);
  await sendPlain(worker, {
    use: (onSaved) => {
      const plans = usePlans(owner);
      // usePlans is given no callback for success, so a muted status stands for it. This may run
      // on several draws, which does no harm, as onSaved merely sets a flag.
      if (plans.status?.tone === "muted") onSaved();
      return plans;
    },
    press: [press],
    isBusy: ({ isSwitching }) => isSwitching,
    failure: ({ status }) => (status?.tone === "danger" ? status.message : ""),
    trace,
    isAlone: true,
  });
}
