import type { CashCalls, CashHandover } from "@/features/finance/cash/cash-records";
import { type CashContext, useCashWrite } from "@/features/finance/cash/use-cash-write";
import { useEntries } from "@/features/finance/cash/use-entries";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { useDirectWrite } from "@/features/finance/kit/attempt/use-direct-write";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { checkAcknowledgement, checkReasoned, type HandoverAction } from "./handover-rules";

type UseHandover = { context: CashContext; handover: CashHandover; currency: string; host: FormHost };

/** Acknowledging, approving and cancelling share one attempt: while one of them is unclear, none of the others is sent. */
export function useHandover({ context, handover, currency, host }: UseHandover) {
  const { id: handoverId } = handover;
  const { entries, change } = useEntries({ amount: "", reason: "" });
  const acting = useCashWrite<HandoverAction>({ context, command: "cash-handover", targetId: handoverId, host }, (api, action) =>
    sendAction(api, handoverId, action),
  );
  const finalizing = useDirectWrite();
  const finalize = async () => {
    if (await finalizing.run(async () => requireBusinessApi(context.businessId).cashSessions.handoverFinalize({ handoverId }))) host.onChanged();
  };
  return {
    entries,
    change,
    acting,
    finalizing,
    acknowledge: () => void acting.submit(checkAcknowledgement(entries.amount, handover, currency)),
    approve: () => void acting.submit(checkReasoned("approve", entries.reason, handover)),
    cancel: () => void acting.submit(checkReasoned("cancel", entries.reason, handover)),
    finalize: () => void finalize(),
  };
}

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
