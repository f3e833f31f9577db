import { useEffect, useState } from "react";
import { readApiOutcome } from "@/api/api-outcome";
import { gymApi } from "@/api/gym-api";

type ConsentQuestion = { isOpen: boolean; optedIn?: boolean; businessId?: string; memberId?: string };

/** What the caller knows, else what the server answers each time the sheet opens; null until it is known. */
export function usePromotionalConsent({ isOpen, optedIn, businessId, memberId }: ConsentQuestion): boolean | null {
  const [read, setRead] = useState<boolean | null>(null);
  const isAsked = isOpen && optedIn === undefined;
  useEffect(() => {
    if (!isAsked || !businessId || !memberId) return;
    setRead(null);
    let wanted = true;
    void readApiOutcome(() => gymApi(businessId).whatsappReminders.getConsent({ memberId })).then((answer) => {
      if (wanted && answer.ok) setRead(answer.data.optedIn);
    });
    return () => {
      wanted = false;
    };
  }, [isAsked, businessId, memberId]);
  return optedIn ?? read;
}
