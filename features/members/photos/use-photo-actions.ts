import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { useSave } from "@/data/saves/use-save";
import { classifyWriteFailure } from "@/data/saves/write-attempts";
import { pickSquarePhoto } from "@/platform/device/photo-picker";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { captureMemberPhotoWithConsent } from "./capture-with-consent";

export type PhotoOf = {
  businessId: string;
  memberId: string;
  onChanged: () => void;
  /** Nobody can tell whether the photo is another one now. */
  onUnclear: () => void;
};

/** Adds, replaces and removes a member's photo, one action at a time. `running` is the one under way. */
export function usePhotoActions({ businessId, memberId, onChanged, onUnclear }: PhotoOf) {
  const { save } = useSave();
  const [running, setRunning] = useState<"capture" | "removal" | null>(null);
  const [error, setError] = useState("");

  /** The work says when it sends the change itself: what fails before has changed nothing. */
  const run = (action: "capture" | "removal", work: (sending: () => void) => Promise<boolean>) =>
    save(async () => {
      let isSent = false;
      setRunning(action);
      setError("");
      try {
        const isChanged = await work(() => {
          isSent = true;
        });
        if (isChanged) onChanged();
      } catch (failure) {
        const isUnclear = isSent && classifyWriteFailure(failure) === "ambiguous";
        setError(FAILURES[action][isUnclear ? "unclear" : "unchanged"]);
        if (isUnclear) onUnclear();
      }
      setRunning(null);
    });

  const capture = () =>
    run("capture", async (sending) => {
      const photos = () => gymApi(businessId).memberPhotos;
      const outcome = await captureMemberPhotoWithConsent({
        pick: pickSquarePhoto,
        confirm: () => confirmDialog(CONSENT),
        recordConsent: () => photos().recordConsent({ memberId }),
        upload: (base64) => {
          sending();
          return photos().upload({ memberId, base64, contentType: "image/jpeg" });
        },
      });
      return outcome === "saved";
    });

  const remove = () =>
    run("removal", async (sending) => {
      if (!(await confirmDialog(REMOVAL))) return false;
      const photos = gymApi(businessId).memberPhotos;
      // Without consent nobody sees the photo any more, also when the deletion fails.
      sending();
      await photos.withdraw({ memberId });
      await photos.delete({ memberId });
      return true;
    });

  return { running, error, capture, remove };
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

const REMOVAL = {
  title: "Remove this photo?",
  message: "The photo is deleted and the recorded consent is withdrawn.",
  confirmLabel: "Remove",
  cancelLabel: "Keep",
  destructive: true,
};
