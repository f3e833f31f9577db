import { useRef, useState } from "react";
import { gymApi } from "@/api/gym-api";
import { readFailure } from "@/api/read-failure";
import { staffApi } from "@/api/staff-api";
import type { MessageDraftLanguage } from "@/contracts/messages/message-draft-values";
import type { WhatsappPurpose } from "./message-purposes";
import { openChat } from "./open-chat";
import { usePromotionalConsent } from "./use-promotional-consent";

type Work = "writing" | "opening";

/** What is under way, one of a kind at a time. It outlives the text that it is for. */
export function useMessageWork() {
  const [underWay, setUnderWay] = useState<readonly Work[]>([]);
  const start = (work: Work, task: () => Promise<void>) => {
    if (underWay.includes(work)) return;
    setUnderWay((others) => [...others, work]);
    void task().then(() => setUnderWay((all) => all.filter((other) => other !== work)));
  };
  return { isWriting: underWay.includes("writing"), isOpening: underWay.includes("opening"), start };
}

export type MessageFacts = {
  businessId?: string;
  memberId?: string;
  optedIn?: boolean;
  onWriteWithAi?: (purpose: WhatsappPurpose) => Promise<string>;
  isOpen: boolean;
  /** Null for a member without a usable phone. */
  digits: string | null;
  defaultPurpose: WhatsappPurpose;
  readyText: (purpose: WhatsappPurpose) => string;
  language: MessageDraftLanguage;
  start: ReturnType<typeof useMessageWork>["start"];
};

/** One text to a member: ready for its purpose, drafted by the server, or typed. */
export function useMessage(facts: MessageFacts) {
  const { digits, defaultPurpose, readyText, start } = facts;
  const [purpose, setPurpose] = useState(defaultPurpose);
  const chosen = useRef(defaultPurpose);
  const [text, setText] = useState(() => readyText(defaultPurpose));
  const [error, setError] = useState("");
  const consent = usePromotionalConsent(facts);
  const write = writerOf(facts);

  const choose = (next: WhatsappPurpose) => {
    setPurpose(next);
    chosen.current = next;
    setText(readyText(next));
    setError("");
  };
  const writeDraft = async (writer: NonNullable<typeof write>) => {
    setError("");
    try {
      const draft = await writer(purpose);
      // Another purpose chosen meanwhile has its own text by now.
      if (chosen.current === purpose) setText(draft);
    } catch (failure) {
      setError(
        isDraftLimit(failure) ? "Daily AI draft limit reached. Use a ready message instead." : "The AI draft could not be written. Edit the text instead.",
      );
    }
  };
  const openWhatsapp = async () => {
    if (digits) await openChat(digits, text).catch(() => setError("WhatsApp could not be opened on this phone."));
  };
  return {
    purpose,
    consent,
    text,
    error,
    choose,
    setText,
    /** Null where nobody writes drafts. */
    write: write && (() => start("writing", () => writeDraft(write))),
    open: () => start("opening", openWhatsapp),
  };
}

/** The caller's writer, else the server's drafts. */
function writerOf({ onWriteWithAi, businessId, memberId, language }: MessageFacts): ((purpose: WhatsappPurpose) => Promise<string>) | null {
  if (onWriteWithAi) return onWriteWithAi;
  if (!staffApi || !businessId || !memberId) return null;
  return async (purpose) => (await gymApi(businessId).messageDrafts.draft({ memberId, purpose, language })).text;
}

const isDraftLimit = (failure: unknown) => readFailure(failure).kind === "too-many";
