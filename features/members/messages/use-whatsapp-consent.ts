import { gymApi } from "@/api/gym-api";
import { whenRead } from "@/api/saves";
import { useOneAtATime } from "@/data/saves/use-one-at-a-time";
import type { WhatsappConsent } from "@/features/members/record/member-record";
import { useSaveWord } from "@/features/members/use-save-word";
import { whatsappClearConsentErrorCopy, whatsappConsentSavedCopy } from "./whatsapp-copy";

type ConsentFacts = {
  businessId: string;
  memberId: string;
  /** As it was read with the record; null where that failed. */
  consent: WhatsappConsent | null;
};

export type WhatsappConsentState = Pick<WhatsappConsent, "optedIn" | "needsReconsent" | "reconsentReason"> & {
  busy: boolean;
  notice: string | null;
  optIn: () => void;
  optOut: () => void;
};

const UNKNOWN = { optedIn: false, needsReconsent: false, reconsentReason: null };

/** One member's word on promotional messages. It counts as "no" while it is not known. */
export function useWhatsappConsent({ businessId, memberId, consent }: ConsentFacts): WhatsappConsentState {
  const { optedIn, needsReconsent, reconsentReason } = consent ?? UNKNOWN;
  const { busy, run: save } = useOneAtATime();
  const { word, say, sayUnclear } = useSaveWord(String(optedIn));
  const change = (procedure: "setConsent" | "clearConsent") =>
    save(async () => {
      say("");
      try {
        const answer = await gymApi(businessId).whatsappReminders[procedure]({ memberId });
        await whenRead();
        say(whatsappConsentSavedCopy(answer.optedIn));
      } catch {
        await sayUnclear(whatsappClearConsentErrorCopy());
      }
    });
  return {
    optedIn,
    needsReconsent,
    reconsentReason,
    busy,
    notice: word || (consent ? null : "Could not load the WhatsApp consent."),
    optIn: () => change("setConsent"),
    optOut: () => change("clearConsent"),
  };
}
