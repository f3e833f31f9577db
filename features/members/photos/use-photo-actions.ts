import { useEffect, useEffectEvent, useState } from "react";
import { gymApi } from "@/api/gym-api";
import { asOneSave, whenRead } from "@/api/saves";
import { useOneAtATime } from "@/data/saves/use-one-at-a-time";
import { classifyWriteFailure } from "@/data/saves/write-attempts";
import { useSaveWord } from "@/features/members/use-save-word";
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

/** Adds, replaces and removes a member's photo, one action at a time. `running` is the one under way. */
export function usePhotoActions({ businessId, memberId, photoIds, onSent }: PhotoOf) {
  const { run: save } = useOneAtATime();
  const [running, setRunning] = useState<"capture" | "removal" | null>(null);
  const { word: error, say, sayUnclear } = useSaveWord(photoIds.join());

  /** The work says when it sends the change itself: what fails before has changed nothing. */
  const run = (action: "capture" | "removal", work: (sending: () => void) => Promise<void>) =>
    save(async () => {
      let isSent = false;
      setRunning(action);
      say("");
      const failure = await work(() => {
        isSent = true;
      }).then(
        () => null,
        (error: unknown) => ({ error }),
      );
      if (isSent) onSent();
      if (!failure) await whenRead();
      else if (isSent && classifyWriteFailure(failure.error) === "ambiguous") await sayUnclear(FAILURES[action].unclear);
      else say(FAILURES[action].unchanged);
      setRunning(null);
    });

  const pickPhoto = () => withPhotoNoted({ businessId, memberId }, pickSquarePhoto);

  const captureBy = (pick: () => Promise<string | null>) =>
    run("capture", async (sending) => {
      const photos = () => gymApi(businessId).memberPhotos;
      await captureMemberPhotoWithConsent({
        pick,
        confirm: () => confirmDialog(CONSENT),
        recordConsent: () => photos().recordConsent({ memberId }),
        upload: (base64) => {
          sending();
          return photos().upload({ memberId, base64, contentType: "image/jpeg" });
        },
      });
    });

  const goOn = useEffectEvent(() => captureBy(async () => (await readLeftPhoto()) ?? ((await confirmDialog(CUT_SHORT)) ? pickPhoto() : null)));
  useEffect(() => {
    if (takePhotoCutShort(memberId)) goOn();
  }, [memberId]);

  const remove = () =>
    run("removal", async (sending) => {
      if (!(await confirmDialog(REMOVAL))) return;
      // Without consent nobody sees the photo any more, also when the deletion fails.
      sending();
      await asOneSave(async (batch) => {
        const photos = gymApi(businessId, batch).memberPhotos;
        await photos.withdraw({ memberId });
        await photos.delete({ memberId });
      });
    });

  return { running, error, capture: () => captureBy(pickPhoto), remove };
}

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
