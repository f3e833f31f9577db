/*
 * Runs what can be done with one handover. The typed amount or reason goes through a check of the
 * handover rules, and `sendAction` turns the accepted action into the matching server call.
 * Finalizing needs no entries and uses a direct write of its own. The rights returned combine
 * those from when typing began with the newest, and the side to count for follows from them.
 */
import type { CashCalls, CashHandover } from "@/features/finance/cash/cash-records";
import { type CashContext, useCashWrite } from "@/features/finance/cash/use-cash-write";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { useDirectWrite } from "@/features/finance/kit/attempt/use-direct-write";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useEntriesOn } from "@/features/finance/kit/fields/use-entries";
import { checkAcknowledgement, checkReasoned, type HandoverAction, handoverRow, rightsOfForm, sideToAcknowledge } from "./handover-rules";

type UseHandover = { context: CashContext; handover: CashHandover; currency: string; host: FormHost };

/** Acknowledging, approving and cancelling share one attempt: while one of them is unclear, none of the others is sent. */
export function useHandover({ context, handover, currency, host }: UseHandover) {
  const { id: handoverId } = handover;
  const acting = useCashWrite<HandoverAction>({ context, command: "cash-handover", targetId: handoverId, host }, (api, action) =>
    sendAction(api, handoverId, action),
  );
  // The owner may acknowledge both sides: what was counted for one never goes to the other, once a colleague has acknowledged.
  const about = { newest: handover.permissions, subjectOf: sideToAcknowledge, beginsAnew: acting.form.beginsAnew };
  const { facts: begun, entries, change } = useEntriesOn({ amount: "", reason: "" }, about);
  // Suppose typing began with only the outgoing right and the newest rights offer only the
  // incoming one. The merge keeps outgoing and leaves incoming out, so the side stays "outgoing"
  // and the typed amount is sent for it.
  const permissions = rightsOfForm(begun, handover.permissions);
  const side = sideToAcknowledge(permissions);
  const finalizing = useDirectWrite("Finalize handover", host);
  return {
    permissions,
    side,
    entries,
    change,
    acting,
    finalizing,
    acknowledge: () => acting.submit(checkAcknowledgement({ side, amount: entries.amount, handover, currency })),
    approve: () => acting.submit(checkReasoned("approve", entries.reason, handover)),
    // Approving and cancelling read the same `reason` text; the action named here decides which
    // label is shown and which problem is told when it is blank.
    cancel: () => acting.submit(checkReasoned("cancel", entries.reason, handover)),
    finalize: () =>
      finalizing.run(async () => requireBusinessApi(context.businessId).cashSessions.handoverFinalize({ handoverId }), [handoverRow(handover)], handoverId),
  };
}

/**
 * The request key is split off and handed on with each call. Switching on `action` tells the
 * compiler whether a side and an amount or a reason is present, so a new action needs its own
 * case.
 */
function sendAction(api: CashCalls, handoverId: string, { requestKey, ...asked }: HandoverAction & { requestKey: string }): Promise<unknown> {
  switch (asked.action) {
    case "acknowledge":
      return api.handoverAcknowledge({ handoverId, side: asked.side, countedAmountMinor: asked.countedAmountMinor, requestKey });
    case "approve":
      return api.handoverApprove({ handoverId, reason: asked.reason, requestKey });
    case "cancel":
      return api.handoverCancel({ handoverId, reason: asked.reason, requestKey });
  }
}
