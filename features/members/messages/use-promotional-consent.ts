import { useEffect, useState } from "react";
import { staffApi } from "@/api/staff-api";

type ConsentQuestion = { isOpen: boolean; optedIn?: boolean; businessId?: string; memberId?: string };

/** What the caller knows, else what the server answers each time the sheet opens; null until it is known. */
export function usePromotionalConsent({ isOpen, optedIn, businessId, memberId }: ConsentQuestion): boolean | null {
  const [read, setRead] = useState<boolean | null>(null);
  const isAsked = isOpen && optedIn === undefined;
  useEffect(() => {
    if (!isAsked || !businessId || !memberId) return;
    setRead(null);
    if (!staffApi) return;
    let wanted = true;
    staffApi
      .forBusiness(businessId)
      .whatsappReminders.getConsent({ memberId })
      .then(
        (consent) => {
          if (wanted) setRead(consent.optedIn);
        },
        () => undefined,
      );
    return () => {
      wanted = false;
    };
  }, [isAsked, businessId, memberId]);
  return optedIn ?? read;
}
