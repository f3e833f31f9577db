import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { sendAttempt } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import {
  type Announcement,
  type AnnouncementDraft,
  announcementPreviewFailureCopy,
  audienceFromDraft,
  countSent,
  draftFingerprint,
  emptyDraft,
  previewLabel,
  sendFailureCopy,
  sentCopy,
  toSendInput,
  validateDraft,
} from "./announcement-rules";

type ComposeOptions = {
  accountId: string;
  businessId: string;
  /** As read last. */
  announcements: readonly Announcement[];
  branches: readonly { id: string }[];
  /** Takes the sentence of a successful send. */
  onSent: (text: string) => void;
};

type Count = { audience: string; state: "counting" | "known" | "failed"; text: string | null };

/**
 * A new announcement while its form is open. An unclear send leaves the draft in place until the list shows the announcement. Sending
 * the same text again within ten minutes, also from a new form, repeats the same request; later the list is looked at first.
 */
export function useCompose({ accountId, businessId, announcements, branches, onSent }: ComposeOptions) {
  const [entered, setEntered] = useState(emptyDraft);
  // A branch that closes meanwhile has to be chosen anew.
  const draft = branches.some(({ id }) => id === entered.branchId) ? entered : { ...entered, branchId: "" };
  /** When the draft was last looked at: a time that lay ahead then may have passed. */
  const [now, setNow] = useState(Date.now);
  const errors = validateDraft(draft, now);
  const { busy, status, run, clear } = useToldSave<readonly Announcement[]>({
    title: "New announcement",
    about: draft.title,
    facts: announcements,
    draft: entered,
    typed: draft.body,
    onSaved: onSent,
  });

  const audience = audienceFromDraft(draft);
  const audienceKey = JSON.stringify(audience);
  const [held, setHeld] = useState<Count | null>(null);
  // A count belongs to its audience, whenever it arrives.
  const count = held?.audience === audienceKey ? held : null;

  function edit(change: Partial<AnnouncementDraft>): void {
    setEntered((before) => ({ ...before, ...change }));
    setNow(Date.now());
    setHeld(held?.state === "counting" ? held : null);
    clear();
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
      settle("failed", announcementPreviewFailureCopy(error));
    }
  }

  function send(): void {
    const pressedAt = Date.now();
    setNow(pressedAt);
    const sent = toSendInput(draft, "", pressedAt);
    if (!sent) return;
    const write = () =>
      sendAttempt({
        accountId,
        businessId,
        command: "announcement-send",
        entity: draftFingerprint(draft),
        prefix: "announcement",
        build: (requestKey) => ({ ...sent, requestKey }),
        send: async (api, announcement) => {
          const answer = await api.announcements.send(announcement);
          // The request of one that was cancelled meanwhile has gone out again.
          if (answer.status === "cancelled") throw { status: 409 };
          return answer;
        },
        saved: (answer) => sentCopy(answer ?? { status: sent.scheduledAt ? "scheduled" : "sent", recipientCount: null }),
        refused: sendFailureCopy,
        unclear: sendFailureCopy,
        isThere: (newest: readonly Announcement[]) => countSent(newest, sent),
      });
    run(write, { look: async () => (await gymApi(businessId).announcements.list()).announcements });
  }

  return { draft, errors, edit, canCount: audience !== null, count, checkAudience: () => void checkAudience(), status, busy, send };
}
