/*
 * Reads the plans together with the branches and runs the one-tap switches: offering a plan, and
 * branch coverage for the gym. Both switches go through the one run of useToldSave, which also
 * holds the sentence that say and clear work on. Each hands sendAttempt a way to build the
 * request, to send it, to put the answer into the shown list, and to recognise the change in a
 * list read later. The query data is the only copy of the list, and amend is the way to change it
 * here.
 */
import { gymApi } from "@/api/gym-api";
import { noteChange, whenRead } from "@/api/saves";
import { failed, type SaveOwner, sendAttempt, succeeded } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import { useOnlineQuery } from "@/ui/loading/online-query";
import {
  branchPlansAttemptEntity,
  branchPlansSavedCopy,
  type Plan,
  type PlanList,
  type PlanRevision,
  planOfferedAttemptEntity,
  planOfferedSavedCopy,
  planSaveFailureCopy,
  planSaveInput,
  repriceFirstCopy,
} from "./membership-plan-rules";
import { readPlanList } from "./use-plan-editor";

/** The gym's plans, and the switches that change them with one tap. One switch at a time. */
export function usePlans(owner: SaveOwner) {
  const { businessId } = owner;
  const query = useOnlineQuery(() => readPlans(businessId), [businessId]);
  // Changes the list inside the query data and leaves the branches as they were read.
  const amend = (change: (list: PlanList) => PlanList) => query.amend(({ list, ...others }) => ({ ...others, list: change(list) }));
  // Replaces the plan with the same planId. A revision of a plan that is not in the list, such as
  // a new one, changes nothing.
  const takeOver = (revision: PlanRevision) =>
    amend((list) => ({ ...list, plans: list.plans.map((plan) => (plan.planId === revision.planId ? { ...revision, state: "configured" } : plan)) }));
  const { busy, subject, status, run, say, clear } = useToldSave({ title: "Plans and prices", facts: query.data?.list ?? null });

  /** Reads the plan first, so that what goes out belongs to its current revision. */
  function switchOffer(shown: Plan): void {
    const work = async () => {
      // The target comes from the plan on the screen, not from the one read below: a tap on an
      // offered plan means "stop offering", even if a colleague has done so meanwhile.
      const target = !shown.offered;
      const isThere = ({ plans }: PlanList) => plans.some(({ planId, offered }) => planId === shown.planId && offered === target);
      // A failed reading becomes null, and the work ends before anything is sent.
      const list = await readPlanList(businessId).catch(() => null);
      if (!list) return failed("The current price could not be checked, so nothing was sent. Try again.");
      const plan = list.plans.find(({ planId }) => planId === shown.planId);
      if (plan?.state !== "configured") {
        noteChange();
        return failed("That plan is no longer configured. Reload the catalogue and try again.");
      }
      // An earlier tap has reached the server, or a colleague's: another revision would say nothing new.
      if (plan.offered === target) {
        noteChange();
        await whenRead();
        return succeeded(planOfferedSavedCopy(plan), isThere);
      }
      // The stored price is sent on as a bare number with no conversion, so a plan in another
      // currency than the list's has to be repriced first.
      if (plan.currency !== list.currency) return failed(repriceFirstCopy(plan.currency, list.currency));
      // A save carries all values of the plan, not just the switch. They come from the plan read a
      // moment ago, because an older price still on the screen would otherwise be sent back.
      const { label, priceMinor, scope, branchIds } = plan;
      return sendAttempt({
        ...owner,
        command: "plan-offered",
        entity: planOfferedAttemptEntity(plan, target),
        build: (requestKey) => planSaveInput(plan, { label, priceMinor, scope, branchIds, offered: target }, requestKey),
        send: (api, input) => api.membershipPlans.save(input),
        // Where no answer is at hand, the sentence is made from the label and the target.
        saved: (answer) => planOfferedSavedCopy(answer ?? { label, offered: target }),
        refused: planSaveFailureCopy,
        amend: takeOver,
        isThere,
      });
    };
    // The planId as subject lets the screen mark the one panel that is saving.
    run(work, { subject: shown.planId, about: shown.label });
  }

  function switchBranchPlans(shown: boolean): void {
    // What goes out is the wanted state, not an order to flip: with coverage shown as on, enabled
    // is false. Sending it twice therefore asks for the same result.
    const enabled = !shown;
    const work = () =>
      sendAttempt({
        ...owner,
        command: "branch-plans",
        entity: branchPlansAttemptEntity(enabled, shown),
        setting: "",
        build: (requestKey) => ({ enabled, requestKey }),
        send: (api, input) => api.membershipPlans.setBranchPlans(input),
        saved: () => branchPlansSavedCopy({ enabled }),
        refused: planSaveFailureCopy,
        // Takes the value from the answer and not from the request.
        amend: (answer) => amend((list) => ({ ...list, branchPlansEnabled: answer.enabled })),
        isThere: ({ branchPlansEnabled }: PlanList) => branchPlansEnabled === enabled,
      });
    run(work, { subject: "branch-plans", about: "Branch coverage" });
  }

  // The subject counts only while busy, so running is null between switches.
  return { query, takeOver, status, say, clear, running: busy ? subject : null, isSwitching: busy, switchOffer, switchBranchPlans };
}

/**
 * Both readings start together, and if either fails the whole query fails.
 */
async function readPlans(businessId: string) {
  const [list, branches] = await Promise.all([readPlanList(businessId), gymApi(businessId).branches.list()]);
  return { list, branches };
}
