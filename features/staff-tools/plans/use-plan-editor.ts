import { useEffect, useState } from "react";
import { gymApi } from "@/api/gym-api";
import { newRequestKey } from "@/api/request-key";
import { noteChange, noteShown } from "@/api/saves";
import type { PlanKind } from "@/contracts/members/membership-plan-values";
import { hasCome } from "@/data/saves/has-come";
import { readNow } from "@/data/saves/read-now";
import { isUnclear, sendUnkeyed } from "@/data/saves/send-attempt";
import { type SaveProblem, useSave } from "@/data/saves/use-save";
import { armAttempt, attemptScope, clearAttempt, peekAttempt, type WriteAttempt } from "@/data/saves/write-attempts";
import { NoAnswerError } from "@/platform/network/no-answer";
import { useHeld } from "@/ui/forms/use-held";
import {
  countSavedPlans,
  draftFor,
  isPlanCurrent,
  type Plan,
  type PlanDraft,
  type PlanList,
  type PlanRevision,
  type PlanSaveBody,
  planOvertakenCopy,
  planSaveBody,
  planSavedCopy,
  planSaveFailureCopy,
  planSaveRequest,
  planStateFingerprint,
  validatePlanDraft,
} from "./membership-plan-rules";

export type PlanEditorOptions = {
  accountId: string;
  businessId: string;
  /** The plan as it was when its editor was opened; null for a new one. */
  plan: Plan | null;
  /** The catalogue as read last. */
  list: PlanList;
  /** Takes the revision that a save was answered with. */
  onRevision: (revision: PlanRevision) => void;
  /** Takes the sentence of a successful save. */
  onSaved: (text: string) => void;
};

/** A save with the catalogue as it was read last before it. */
type PlanAttempt = WriteAttempt<PlanSaveBody, PlanList>;

/**
 * An open editor: editing → review → sending → saved | held | back to the review after a refusal.
 *
 * A held save has an unclear outcome. It stands in place of the fields, to be sent again or discarded, until the catalogue shows it:
 * then it counts as saved. It outlives its editor for ten minutes and stands in the next one.
 */
export function usePlanEditor({ accountId, businessId, plan, list, onRevision, onSaved }: PlanEditorOptions) {
  const scope = attemptScope({ accountId, businessId, command: "plan-save", entity: plan ? planStateFingerprint(plan) : "new" });
  const hasLanded = ({ payload, before }: PlanAttempt) => hasCome((facts) => countSavedPlans(facts, plan, payload), { before, newest: list });
  const [held, setHeld] = useState(() => {
    const earlier = peekAttempt(scope) as PlanAttempt | null;
    if (!earlier || !hasLanded(earlier)) return earlier;
    clearAttempt(scope);
    return null;
  });
  const { currency } = useHeld(list, true);
  const [draft, setDraft] = useState(() => draftFor(plan, currency));
  const [kind, setKind] = useState<PlanKind>(plan?.planKind ?? "monthly");
  const [reviewed, setReviewed] = useState<PlanDraft | null>(null);
  const { busy, problem, forgetProblem, save } = useSave({ title: plan ? "Edit plan" : "New named plan" });

  const typed = [draft.priceText, draft.reasonText].filter(Boolean).join("\n");

  /** Until its sheet has gone, the editor can't be sent again. */
  const [isSaved, setIsSaved] = useState(false);

  const forget = () => {
    clearAttempt(scope);
    setHeld(null);
  };
  const settle = (text: string) => {
    clearAttempt(scope);
    setIsSaved(true);
    onSaved(text);
  };
  const isThere = held !== null && hasLanded(held);
  useEffect(() => {
    if (isThere && !busy && !isSaved) settle(planSavedCopy(held.payload));
  });

  function edit(change: Partial<PlanDraft>): void {
    setDraft((before) => ({ ...before, ...change }));
    setReviewed(null);
    forgetProblem();
  }

  function review(): void {
    setReviewed(draft);
    forgetProblem();
  }

  function discard(): void {
    forget();
    setReviewed(null);
    forgetProblem();
  }

  function confirm(): void {
    const check = reviewed && validatePlanDraft(reviewed, currency);
    if (!check?.ok) return;
    const work = async () => {
      // A save sets every value of the plan, in the gym's present currency, and carries no version.
      const latest = await readNow(() => readPlanList(businessId), list);
      // A new plan overwrites nobody's.
      if (!latest && plan) return { message: planSaveFailureCopy(new NoAnswerError("The catalogue could not be read")), typed };
      if (latest && !isPlanCurrent(latest, plan, currency)) {
        noteChange();
        return planOvertakenCopy;
      }
      const mint = () => newRequestKey("plan-save");
      const build = (requestKey: string) => planSaveBody(plan, kind, check.payload, requestKey);
      const attempt = armAttempt({ scope, mint, build, before: latest ?? list });
      setHeld(attempt);
      return send(attempt.payload);
    };
    save(work, { about: check.payload.label });
  }

  function retry(): void {
    if (held) save(() => send(held.payload), { about: held.payload.label });
  }

  /** Null when it was saved. */
  async function send(body: PlanSaveBody): Promise<SaveProblem | null> {
    const outcome = await sendUnkeyed(async () => gymApi(businessId).membershipPlans.save(planSaveRequest(body)), {
      saved: (answer) => planSavedCopy(body, answer?.label),
      refused: planSaveFailureCopy,
      // The catalogue has a place of its own for a new one.
      amend: plan ? onRevision : noteShown,
      isThere: (newest: PlanList) => countSavedPlans(newest, plan, body),
    });
    if (outcome.tone === "muted") {
      settle(outcome.message);
      return null;
    }
    if (isUnclear(outcome)) return { message: outcome.message, mayBeSaved: true, hasCome: () => peekAttempt(scope) === null };
    forget();
    return { message: outcome.message, kind: outcome.kind, typed };
  }

  return {
    held,
    draft,
    currency,
    kind,
    setKind,
    reviewed,
    message: isThere ? "" : problem,
    busy: busy || isThere || isSaved,
    edit,
    review,
    backToEditing: () => setReviewed(null),
    confirm,
    retry,
    discard,
  };
}

export async function readPlanList(businessId: string) {
  return gymApi(businessId).membershipPlans.list();
}
