import { useEffect, useState } from "react";
import { gymApi } from "@/api/gym-api";
import type { ApiClient } from "@/api/staff-api";
import { useSave } from "@/data/saves/use-save";
import { whatsappClearConsentErrorCopy, whatsappConsentSavedCopy } from "./whatsapp-copy";

type Consent = Awaited<ReturnType<ApiClient["whatsappReminders"]["getConsent"]>>;

export type WhatsappConsentState = Pick<Consent, "optedIn" | "needsReconsent" | "reconsentReason"> & {
  /** A read or a change is under way. */
  busy: boolean;
  notice: string | null;
  reload: () => void;
  optIn: () => void;
  optOut: () => void;
};

const UNKNOWN = { optedIn: false, needsReconsent: false, reconsentReason: null };

/** One member's word on promotional messages. It counts as "no" until the server has answered. */
export function useWhatsappConsent({ businessId, memberId }: { businessId: string; memberId: string }): WhatsappConsentState {
  const [consent, setConsent] = useState<Pick<Consent, "optedIn" | "needsReconsent" | "reconsentReason">>(UNKNOWN);
  const [notice, setNotice] = useState<string | null>(null);
  const [isReading, setIsReading] = useState(true);
  const [reads, setReads] = useState(0);
  const { busy: isSaving, save } = useSave();

  // biome-ignore lint/correctness/useExhaustiveDependencies: a reload counts up to read again.
  useEffect(() => {
    let wanted = true;
    const read = async () => {
      setIsReading(true);
      const answer = await ask(businessId, { memberId, procedure: "getConsent" });
      if (!wanted) return;
      if (answer) setConsent(answer);
      setNotice(answer ? null : "Could not load the WhatsApp consent.");
      setIsReading(false);
    };
    void read();
    return () => {
      wanted = false;
    };
  }, [businessId, memberId, reads]);

  const change = (procedure: "setConsent" | "clearConsent") =>
    save(async () => {
      setNotice(null);
      const answer = await ask(businessId, { memberId, procedure });
      if (answer) setConsent(answer);
      setNotice(answer ? whatsappConsentSavedCopy(answer.optedIn) : whatsappClearConsentErrorCopy());
    });

  return {
    ...consent,
    busy: isReading || isSaving,
    notice,
    reload: () => setReads((count) => count + 1),
    optIn: () => change("setConsent"),
    optOut: () => change("clearConsent"),
  };
}

type Question = { memberId: string; procedure: "getConsent" | "setConsent" | "clearConsent" };

/** Null for any failure. */
async function ask(businessId: string, { memberId, procedure }: Question): Promise<Consent | null> {
  try {
    return await gymApi(businessId).whatsappReminders[procedure]({ memberId });
  } catch {
    return null;
  }
}
