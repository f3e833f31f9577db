import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { newRequestKey } from "@/api/request-key";
import { type AttemptOutcome, sendAttempt } from "@/data/saves/send-attempt";
import { useSave } from "@/data/saves/use-save";
import { ambiguousSaveCopy, attemptScope } from "@/data/saves/write-attempts";
import type { Outcome } from "@/features/staff-tools/outcome-line";
import { useOnlineQuery } from "@/ui/loading/online-query";
import {
  branchPlansAttemptEntity,
  branchPlansSavedCopy,
  type Plan,
  planFailure,
  planOfferedAttemptEntity,
  planOfferedSavedCopy,
  planSaveFailureCopy,
  planSaveInput,
  repriceFirstCopy,
} from "./membership-plan-rules";
import { readPlanList } from "./use-plan-editor";

type Owner = { accountId: string; businessId: string };

/** The gym's plans, and the switches that change them with one tap. One switch at a time. */
export function usePlans({ accountId, businessId }: Owner) {
  const query = useOnlineQuery(() => readPlans(businessId), [businessId]);
  const [message, setMessage] = useState<Outcome | null>(null);
  /** A plan's id, or "branch-plans". */
  const [running, setRunning] = useState<string | null>(null);
  const { busy, save } = useSave();

  const fail = (text: string) => setMessage({ text, failed: true });
  function settle(text: string): void {
    setMessage({ text, failed: false });
    query.reload();
  }
  function tell<Answer>(outcome: AttemptOutcome<Answer>, savedCopy: (answer: Answer) => string): void {
    if (outcome.kind === "saved") settle(savedCopy(outcome.answer));
    else fail(outcome.kind === "unclear" ? ambiguousSaveCopy : planSaveFailureCopy[planFailure(outcome.error)]);
  }
  function run(name: string, work: () => Promise<void>): void {
    save(async () => {
      setRunning(name);
      setMessage(null);
      await work().finally(() => setRunning(null));
    });
  }

  /** Reads the plan first, so that what goes out belongs to its current revision. */
  function switchOffer(shown: Plan): void {
    run(shown.planId, async () => {
      const target = !shown.offered;
      const list = await readPlanList(businessId).catch(() => null);
      if (!list) return fail("The current price could not be checked, so nothing was sent. Try again.");
      const plan = list.plans.find(({ planId }) => planId === shown.planId);
      if (plan?.state !== "configured") return fail("That plan is no longer configured. Reload the catalogue and try again.");
      // An earlier tap has reached the server although its answer was lost: another revision would say nothing new.
      if (plan.offered === target) return settle(planOfferedSavedCopy(plan));
      if (plan.currency !== list.currency) return fail(repriceFirstCopy(plan.currency, list.currency));
      const { label, priceMinor, scope, branchIds } = plan;
      const outcome = await sendAttempt({
        scope: attemptScope({ accountId, businessId, command: "plan-offered", entity: planOfferedAttemptEntity(plan, target) }),
        mint: () => newRequestKey("plan-offered"),
        build: (requestKey) => planSaveInput(plan, { label, priceMinor, scope, branchIds, offered: target }, requestKey),
        send: async (input) => gymApi(businessId).membershipPlans.save(input),
      });
      tell(outcome, planOfferedSavedCopy);
    });
  }

  function switchBranchPlans(shown: boolean): void {
    run("branch-plans", async () => {
      const enabled = !shown;
      const outcome = await sendAttempt({
        scope: attemptScope({ accountId, businessId, command: "branch-plans", entity: branchPlansAttemptEntity(enabled, shown) }),
        mint: () => newRequestKey("branch-plans"),
        build: (requestKey) => ({ enabled, requestKey }),
        send: async (input) => gymApi(businessId).membershipPlans.setBranchPlans(input),
      });
      tell(outcome, branchPlansSavedCopy);
    });
  }

  return { query, message, clearMessage: () => setMessage(null), settle, running, isSwitching: busy, switchOffer, switchBranchPlans };
}

async function readPlans(businessId: string) {
  const [list, branches] = await Promise.all([readPlanList(businessId), gymApi(businessId).branches.list()]);
  return { list, branches };
}
