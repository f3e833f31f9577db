import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { useSave } from "@/data/saves/use-save";
import { pickSquarePhoto } from "@/platform/device/photo-picker";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { captureMemberPhotoWithConsent } from "./capture-with-consent";

type PhotoOf = { businessId: string; memberId: string; onChanged: () => void };

/** Adds, replaces and removes a member's photo, one action at a time. `running` is the one under way. */
export function usePhotoActions({ businessId, memberId, onChanged }: PhotoOf) {
  const { save } = useSave();
  const [running, setRunning] = useState<"capture" | "removal" | null>(null);
  const [error, setError] = useState("");

  const run = (action: "capture" | "removal", failure: string, work: () => Promise<boolean>) =>
    save(async () => {
      setRunning(action);
      setError("");
      try {
        if (await work()) onChanged();
      } catch {
        setError(failure);
      }
      setRunning(null);
    });

  const capture = () =>
    run("capture", "The photo was not saved. Try again.", async () => {
      const photos = () => gymApi(businessId).memberPhotos;
      const outcome = await captureMemberPhotoWithConsent({
        pick: pickSquarePhoto,
        confirm: () => confirmDialog(CONSENT),
        recordConsent: () => photos().recordConsent({ memberId }),
        upload: (base64) => photos().upload({ memberId, base64, contentType: "image/jpeg" }),
      });
      return outcome === "saved";
    });

  const remove = () =>
    run("removal", "The photo was not removed. Try again.", async () => {
      if (!(await confirmDialog(REMOVAL))) return false;
      const photos = gymApi(businessId).memberPhotos;
      // Without consent nobody sees the photo any more, also when the deletion fails.
      await photos.withdraw({ memberId });
      await photos.delete({ memberId });
      return true;
    });

  return { running, error, capture, remove };
}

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
