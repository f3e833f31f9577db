import { isUnanswered, readApiOutcome } from "@/api/api-outcome";
import { gymApi } from "@/api/gym-api";
import { useAnswer } from "@/ui/loading/use-async";

type ConsentQuestion = { isOpen: boolean; optedIn?: boolean; businessId?: string; memberId?: string };

/** What the caller knows, else what the server answers each time the sheet opens; null until it is known. */
export function usePromotionalConsent({ isOpen, optedIn, businessId, memberId }: ConsentQuestion): boolean | null {
  const isAsked = isOpen && optedIn === undefined;
  const ask = async () =>
    isAsked && businessId && memberId ? readApiOutcome(async () => gymApi(businessId).whatsappReminders.getConsent({ memberId })) : null;
  const consent = useAnswer(ask, [isAsked, businessId, memberId], isUnanswered);
  return optedIn ?? (consent.status === "ready" && consent.data?.ok ? consent.data.data.optedIn : null);
}
