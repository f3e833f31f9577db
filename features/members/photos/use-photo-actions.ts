/*
 * Captures, replaces and removes a member's photo through one told save, so that both actions
 * share a busy state and a status. A capture goes from picking to the confirmation, the recorded
 * consent and the upload; a removal is confirmed, then sent as one batch. Either way `send` does
 * the sending, calls `onSent` whatever the outcome, and offers the new ids to the open record. A
 * capture that was cut short is taken up again when the hook mounts for that member.
 */
import { use, useEffect, useEffectEvent } from "react";
import { gymApi } from "@/api/gym-api";
import { asOneSave } from "@/api/saves";
import type { IsThere } from "@/data/saves/has-come";
import { failed, type SaveOutcome, sendUnkeyed } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import { OpenRecord } from "@/features/members/record/open-record";
import { pickSquarePhoto, readLeftPhoto } from "@/platform/device/photo-picker";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { captureMemberPhotoWithConsent } from "./capture-with-consent";
import { takePhotoCutShort, withPhotoNoted } from "./photo-under-way";

export type PhotoOf = {
  businessId: string;
  memberId: string;
  photoIds: readonly string[];
  /** What was sent may have changed the photo, or who may see it, also when it failed. */
  onSent: () => void;
};

type PhotoIds = readonly string[];
/**
 * An action is a key of FAILURES, so a new one needs both of its messages there.
 */
type Action = keyof typeof FAILURES;

/** Adds, replaces and removes a member's photo, one action at a time. `running` is the one under way. */
export function usePhotoActions({ businessId, memberId, photoIds, onSent }: PhotoOf) {
  const { memberName, amend } = use(OpenRecord);
  const { busy, subject, status, run } = useToldSave<PhotoIds>({ title: "Member photo", about: memberName, facts: photoIds });

  // What `change` resolves to is the whole new list of ids, not an addition: one id after an
  // upload, none after a removal.
  const send = (action: Action, change: () => Promise<PhotoIds>, isThere: IsThere<PhotoIds>) => {
    const ended = (message: string) => {
      onSent();
      return message;
    };
    return sendUnkeyed(change, {
      saved: () => ended(""),
      refused: () => ended(FAILURES[action].unchanged),
      unclear: () => ended(FAILURES[action].unclear),
      isThere,
      amend: (photoIds) => amend((record) => ({ ...record, photoIds })),
    });
  };

  const pickPhoto = () => withPhotoNoted({ businessId, memberId }, pickSquarePhoto);

  const captureBy = (pick: () => Promise<string | null>) => {
    // Gives null when nothing was picked or the consent was declined, since the upload, which
    // alone sets the outcome, has not run then.
    const work = async () => {
      let outcome: SaveOutcome<PhotoIds> | null = null;
      try {
        await captureMemberPhotoWithConsent({
          pick,
          confirm: () => confirmDialog(CONSENT),
          recordConsent: async () => gymApi(businessId).memberPhotos.recordConsent({ memberId }),
          upload: async (base64) => {
            const upload = async () => [(await gymApi(businessId).memberPhotos.upload({ memberId, base64, contentType: "image/jpeg" })).photo.id];
            // An id that was not there when the capture began shows that the upload has arrived.
            // With ["a"] before, a newer ["b"] counts and ["a"] does not.
            outcome = await send("capture", upload, (newest) => newest.some((id) => !photoIds.includes(id)));
          },
        });
        return outcome;
      } catch {
        // An error in picking, or in recording the consent, comes before the upload, so the
        // message can say that nothing was saved.
        return failed(FAILURES.capture.unchanged);
      }
    };
    run(work, { subject: "capture" });
  };

  // A photo that the picker still holds is used without asking; otherwise staff are asked whether
  // to take it again, and a refusal gives null, which ends the capture as cancelled. As an effect
  // event it sees the newest props without making the effect below run again.
  const goOn = useEffectEvent(() => captureBy(async () => (await readLeftPhoto()) ?? ((await confirmDialog(CUT_SHORT)) ? pickPhoto() : null)));
  useEffect(() => {
    // The note is used up by this call, so a second run of the effect starts no second capture.
    if (takePhotoCutShort(memberId)) goOn();
  }, [memberId]);

  const remove = async () => {
    // Whoever declines leaves here before `run`, so nothing becomes busy and no status changes.
    if (!(await confirmDialog(REMOVAL))) return;
    const withdrawAndDelete = () =>
      asOneSave(async (batch) => {
        // Both calls go through the same batch, which makes them one save.
        const photos = gymApi(businessId, batch).memberPhotos;
        // Without consent nobody sees the photo any more, also when the deletion fails.
        await photos.withdraw({ memberId });
        await photos.delete({ memberId });
        return [];
      });
    run(() => send("removal", withdrawAndDelete, (newest) => newest.length === 0), { subject: "removal" });
  };

  return { running: busy ? subject : null, status, capture: () => captureBy(pickPhoto), remove };
}

/**
 * Read only once an action runs, when the module has long been loaded, so it may stand below the
 * hook.
 */
const FAILURES = {
  capture: { unchanged: "The photo was not saved. Try again.", unclear: "The photo may have been saved. Refresh and check before trying again." },
  removal: { unchanged: "The photo was not removed. Try again.", unclear: "The photo may have been removed. Refresh and check before trying again." },
};

const CONSENT = {
  title: "Use this photo?",
  message: "Confirm the member agreed to have this photo on their record. Your staff account and the time are saved with the consent.",
  confirmLabel: "Confirm photo",
  cancelLabel: "Cancel",
};

const CUT_SHORT = {
  title: "The photo was not taken",
  message: "This phone closed Tovrek Gym in the meantime.",
  confirmLabel: "Try again",
  cancelLabel: "Not now",
};

const REMOVAL = {
  title: "Remove this photo?",
  message: "The photo is deleted and the recorded consent is withdrawn.",
  confirmLabel: "Remove",
  cancelLabel: "Keep",
  destructive: true,
};
