import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { newRequestKey } from "@/api/request-key";
import type { PlanKind } from "@/contracts/members/membership-plan-lists";
import { readNow } from "@/data/saves/read-now";
import { useSave } from "@/data/saves/use-save";
import {
  ambiguousSaveCopy,
  armAttempt,
  attemptScope,
  classifyWriteFailure,
  clearAttempt,
  peekAttempt,
  type WriteAttempt,
  withTimeout,
} from "@/data/saves/write-attempts";
import {
  draftFor,
  isPlanCurrent,
  type Plan,
  type PlanDraft,
  type PlanSaveBody,
  planFailure,
  planOvertakenCopy,
  planSaveBody,
  planSaveFailureCopy,
  planSaveRequest,
  planStateFingerprint,
  validatePlanDraft,
} from "./membership-plan-rules";

export type PlanEditorOptions = {
  accountId: string;
  businessId: string;
  /** Null for a new one. */
  plan: Plan | null;
  /** The catalogue's. */
  currency: string;
  /** Takes the sentence of a successful save. */
  onSaved: (text: string) => void;
  /** Somebody else has changed the plans: they are to be read again. */
  onOvertaken: () => void;
};

/**
 * An open editor: editing → review → sending → saved | held | back to the review after a refusal.
 *
 * A held save has an unclear outcome. It outlives its editor for ten minutes and stands in the next one in place of the fields,
 * to be sent again or discarded.
 */
export function usePlanEditor({ accountId, businessId, plan, currency, onSaved, onOvertaken }: PlanEditorOptions) {
  const scope = attemptScope({ accountId, businessId, command: "plan-save", entity: plan ? planStateFingerprint(plan) : "new" });
  const readHeld = () => peekAttempt(scope) as WriteAttempt<PlanSaveBody> | null;
  const [held, setHeld] = useState(readHeld);
  const [draft, setDraft] = useState(() => draftFor(plan, currency));
  const [kind, setKind] = useState<PlanKind>(plan?.planKind ?? "monthly");
  const [reviewed, setReviewed] = useState<PlanDraft | null>(null);
  const [message, setMessage] = useState<string | null>(null);
  const { busy, save } = useSave();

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
    clearAttempt(scope);
    setHeld(null);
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
        onOvertaken();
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
    try {
      const { label } = await withTimeout(sendPlan(businessId, body));
      clearAttempt(scope);
      onSaved(`${label} ${body.planId === null ? "added" : "saved"}.`);
    } catch (error) {
      const isUnclear = classifyWriteFailure(error) === "ambiguous";
      if (!isUnclear) clearAttempt(scope);
      setHeld(readHeld());
      setMessage(isUnclear ? ambiguousSaveCopy : planSaveFailureCopy[planFailure(error)]);
    }
  }

  return { held, draft, kind, setKind, reviewed, message, busy, edit, review, backToEditing: () => setReviewed(null), confirm, retry, discard };
}

export async function readPlanList(businessId: string) {
  return gymApi(businessId).membershipPlans.list();
}

async function sendPlan(businessId: string, body: PlanSaveBody) {
  return gymApi(businessId).membershipPlans.save(planSaveRequest(body));
}
