import { useEffect, useRef, useState } from "react";
import { gymApi } from "@/api/gym-api";
import type { ApiClient } from "@/api/staff-api";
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
  const [busy, setBusy] = useState(true);
  const [reads, setReads] = useState(0);
  // Set before anything is drawn anew, so that a second tap finds it.
  const isBusy = useRef(true);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a reload counts up to read again.
  useEffect(() => {
    let wanted = true;
    const setWorking = (working: boolean) => {
      isBusy.current = working;
      setBusy(working);
    };
    const read = async () => {
      setWorking(true);
      const answer = await ask(businessId, { memberId, procedure: "getConsent" });
      if (!wanted) return;
      if (answer) setConsent(answer);
      setNotice(answer ? null : "Could not load the WhatsApp consent.");
      setWorking(false);
    };
    void read();
    return () => {
      wanted = false;
    };
  }, [businessId, memberId, reads]);

  const change = async (procedure: "setConsent" | "clearConsent") => {
    if (isBusy.current) return;
    isBusy.current = true;
    setBusy(true);
    setNotice(null);
    const answer = await ask(businessId, { memberId, procedure });
    if (answer) setConsent(answer);
    setNotice(answer ? whatsappConsentSavedCopy(answer.optedIn) : whatsappClearConsentErrorCopy());
    isBusy.current = false;
    setBusy(false);
  };

  return {
    ...consent,
    busy,
    notice,
    reload: () => setReads((count) => count + 1),
    optIn: () => void change("setConsent"),
    optOut: () => void change("clearConsent"),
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
