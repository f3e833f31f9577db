import { useEffect, useState } from "react";
import { gymApi } from "@/api/gym-api";
import { newRequestKey } from "@/api/request-key";
import { noteChange } from "@/api/saves";
import type { PlanKind } from "@/contracts/members/membership-plan-lists";
import { readNow } from "@/data/saves/read-now";
import { isUnclear, sendUnkeyed } from "@/data/saves/send-attempt";
import { useOneAtATime } from "@/data/saves/use-one-at-a-time";
import { armAttempt, attemptScope, clearAttempt, peekAttempt, type WriteAttempt } from "@/data/saves/write-attempts";
import { useHeld } from "@/ui/forms/use-held";
import {
  draftFor,
  isPlanCurrent,
  isPlanSaved,
  type Plan,
  type PlanDraft,
  type PlanList,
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
  /** Takes the sentence of a successful save. */
  onSaved: (text: string) => void;
};

/**
 * An open editor: editing → review → sending → saved | held | back to the review after a refusal.
 *
 * A held save has an unclear outcome. It stands in place of the fields, to be sent again or discarded, until the catalogue shows it:
 * then it counts as saved. It outlives its editor for ten minutes and stands in the next one.
 */
export function usePlanEditor({ accountId, businessId, plan, list, onSaved }: PlanEditorOptions) {
  const scope = attemptScope({ accountId, businessId, command: "plan-save", entity: plan ? planStateFingerprint(plan) : "new" });
  const [held, setHeld] = useState(() => {
    const earlier = peekAttempt(scope) as WriteAttempt<PlanSaveBody> | null;
    if (!earlier || !isPlanSaved(list, plan, earlier.payload)) return earlier;
    clearAttempt(scope);
    return null;
  });
  const { currency } = useHeld(list, true);
  const [draft, setDraft] = useState(() => draftFor(plan, currency));
  const [kind, setKind] = useState<PlanKind>(plan?.planKind ?? "monthly");
  const [reviewed, setReviewed] = useState<PlanDraft | null>(null);
  const [message, setMessage] = useState<string | null>(null);
  const { busy, run: save } = useOneAtATime();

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
  const isThere = held !== null && !busy && !isSaved && isPlanSaved(list, plan, held.payload);
  useEffect(() => {
    if (isThere) settle(planSavedCopy(held.payload));
  });

  function edit(change: Partial<PlanDraft>): void {
    setDraft((before) => ({ ...before, ...change }));
    setReviewed(null);
    setMessage(null);
  }

  function review(): void {
    setReviewed(draft);
    setMessage(null);
  }

  function discard(): void {
    forget();
    setReviewed(null);
    setMessage(null);
  }

  function confirm(): void {
    const check = reviewed && validatePlanDraft(reviewed, currency);
    if (!check?.ok) return;
    save(async () => {
      // A save sets every value of the plan, in the gym's present currency, and carries no version.
      const latest = await readNow(() => readPlanList(businessId));
      if (latest && !isPlanCurrent(latest, plan, currency)) {
        noteChange();
        return setMessage(planOvertakenCopy);
      }
      const mint = () => newRequestKey("plan-save");
      const attempt = armAttempt({ scope, mint, build: (requestKey) => planSaveBody(plan, kind, check.payload, requestKey) });
      setHeld(attempt);
      await send(attempt.payload);
    });
  }

  function retry(): void {
    if (held) save(() => send(held.payload));
  }

  async function send(body: PlanSaveBody): Promise<void> {
    setMessage(null);
    const outcome = await sendUnkeyed(async () => gymApi(businessId).membershipPlans.save(planSaveRequest(body)), {
      saved: (answer) => planSavedCopy(body, answer?.label),
      refused: planSaveFailureCopy,
      isThere: (newest: PlanList) => isPlanSaved(newest, plan, body),
    });
    if (outcome.tone === "muted") return settle(outcome.message);
    if (!isUnclear(outcome)) forget();
    setMessage(outcome.message);
  }

  return {
    held,
    draft,
    currency,
    kind,
    setKind,
    reviewed,
    message: isThere ? null : message,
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
