/*
 * Reads and changes one member's consent to promotional messages. The values come from the record
 * passed in, and a saved answer goes back into the open record through amend, so the hook keeps no
 * copy of its own. Both directions share one path and differ only in the endpoint and the wanted
 * value.
 */
import { use } from "react";
import { gymApi } from "@/api/gym-api";
import { sendUnkeyed } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import type { WhatsappConsent } from "@/features/members/record/member-record";
import { OpenRecord } from "@/features/members/record/open-record";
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
  // A null consent reads as not opted in.
  const { optedIn, needsReconsent, reconsentReason } = consent ?? UNKNOWN;
  const { memberName, amend } = use(OpenRecord);
  const { busy, status, run } = useToldSave({ title: "WhatsApp messages", about: memberName, facts: consent });
  const change = (wanted: boolean) =>
    run(() =>
      sendUnkeyed(async () => gymApi(businessId).whatsappReminders[wanted ? "setConsent" : "clearConsent"]({ memberId }), {
        // Says what the server recorded, and falls back on the wanted value when the answer
        // carries none.
        saved: (answer) => whatsappConsentSavedCopy(answer?.optedIn ?? wanted),
        refused: whatsappClearConsentErrorCopy,
        unclear: whatsappClearConsentErrorCopy,
        // The change counts as present when the newest consent already has the wanted value.
        isThere: (newest: WhatsappConsent) => newest.optedIn === wanted,
        amend: (answer) => amend((record) => ({ ...record, consent: answer })),
      }),
    );
  // A message from a save takes precedence over the notice that the consent could not be loaded.
  return {
    optedIn,
    needsReconsent,
    reconsentReason,
    busy,
    notice: status?.message ?? (consent ? null : "Could not load the WhatsApp consent."),
    optIn: () => change(true),
    optOut: () => change(false),
  };
}
