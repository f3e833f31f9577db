import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { newRequestKey } from "@/api/request-key";
import { sendAttempt } from "@/data/saves/send-attempt";
import { useSave } from "@/data/saves/use-save";
import { attemptScope } from "@/data/saves/write-attempts";
import {
  type AnnouncementDraft,
  announcementFailure,
  announcementFailureCopy,
  announcementPreviewFailureCopy,
  audienceFromDraft,
  draftFingerprint,
  emptyDraft,
  hasErrors,
  previewLabel,
  sendFailureCopy,
  sentCopy,
  toSendInput,
  validateDraft,
} from "./announcement-rules";

type ComposeOptions = {
  accountId: string;
  businessId: string;
  onBusyChange: (busy: boolean) => void;
  /** Takes the sentence of a successful send. */
  onSent: (text: string) => void;
};

type Count = { audience: string; state: "counting" | "known" | "failed"; text: string | null };

/**
 * A new announcement while its form is open. An unclear send leaves the draft in place, and sending the same text again within
 * ten minutes, also from a new form, repeats the same request.
 */
export function useCompose({ accountId, businessId, onBusyChange, onSent }: ComposeOptions) {
  const [draft, setDraft] = useState(emptyDraft);
  /** When the draft was last looked at: a time that lay ahead then may have passed. */
  const [now, setNow] = useState(Date.now);
  const errors = validateDraft(draft, now);
  const [failure, setFailure] = useState<string | null>(null);
  const { busy, save } = useSave();

  const audience = audienceFromDraft(draft);
  const audienceKey = JSON.stringify(audience);
  const [held, setHeld] = useState<Count | null>(null);
  // A count belongs to its audience, whenever it arrives.
  const count = held?.audience === audienceKey ? held : null;

  function edit(change: Partial<AnnouncementDraft>): void {
    setDraft((before) => ({ ...before, ...change }));
    setNow(Date.now());
    setHeld(held?.state === "counting" ? held : null);
    setFailure(null);
  }

  async function checkAudience(): Promise<void> {
    if (!audience || count?.state === "counting") return;
    const settle = (state: Count["state"], text: string | null) =>
      setHeld((latest) => (latest?.audience === audienceKey ? { audience: audienceKey, state, text } : latest));
    setHeld({ audience: audienceKey, state: "counting", text: null });
    try {
      const { recipientCount } = await gymApi(businessId).announcements.preview({ audience });
      settle("known", previewLabel(recipientCount));
    } catch (error) {
      settle("failed", announcementPreviewFailureCopy(announcementFailure(error)));
    }
  }

  function send(): void {
    const pressedAt = Date.now();
    setNow(pressedAt);
    if (hasErrors(validateDraft(draft, pressedAt))) return;
    save(async () => {
      onBusyChange(true);
      setFailure(null);
      const outcome = await sendAttempt({
        scope: attemptScope({ accountId, businessId, command: "announcement-send", entity: draftFingerprint(draft) }),
        mint: () => newRequestKey("announcement"),
        build: (requestKey) => toSendInput(draft, requestKey, pressedAt)!,
        send: async (announcement) => gymApi(businessId).announcements.send(announcement),
      });
      onBusyChange(false);
      if (outcome.kind !== "saved") return setFailure(sendFailureCopy(outcome.error));
      const sent = sentCopy(outcome.answer);
      if (sent) onSent(sent);
      else setFailure(announcementFailureCopy.conflict);
    });
  }

  return { draft, errors, edit, canCount: audience !== null, count, checkAudience: () => void checkAudience(), failure, busy, send };
}
