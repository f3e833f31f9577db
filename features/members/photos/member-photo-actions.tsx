import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { gymApi } from "@/api/gym-api";
import type { ApiClient } from "@/api/staff-api";
import { pickSquarePhoto } from "@/platform/device/photo-picker";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { ActionButton } from "@/ui/blocks/action-button";
import { StatusLine } from "@/ui/blocks/status-line";
import { ThemedText } from "@/ui/text/themed-text";
import { sharedStyles } from "@/ui/theme/shared-styles";
import { spacingTokens } from "@/ui/theme/tokens";
import { captureMemberPhotoWithConsent } from "./capture-with-consent";

type MemberPhotoActionsProps = { businessId: string; memberId: string; hasPhoto: boolean; onChanged: () => void };

type PhotoAction = "idle" | "capturing" | "removing";

/** Adds, replaces and removes a member's photo, one action at a time. */
export function MemberPhotoActions({ businessId, memberId, hasPhoto, onChanged }: MemberPhotoActionsProps) {
  const [action, setAction] = useState<PhotoAction>("idle");
  const [error, setError] = useState("");

  const run = async (next: PhotoAction, failure: string, work: () => Promise<boolean>) => {
    setAction(next);
    setError("");
    try {
      if (await work()) onChanged();
    } catch {
      setError(failure);
    }
    setAction("idle");
  };

  const capture = () =>
    run("capturing", "The photo was not saved. Try again.", async () => {
      const outcome = await captureMemberPhotoWithConsent({
        pick: pickSquarePhoto,
        confirm: confirmConsent,
        recordConsent: () => photosOf(businessId).recordConsent({ memberId }),
        upload: (base64) => photosOf(businessId).upload({ memberId, base64, contentType: "image/jpeg" }),
      });
      return outcome === "saved";
    });

  const remove = async () => {
    if (!(await confirmRemoval())) return;
    await run("removing", "The photo was not removed. Try again.", async () => {
      // Without consent nobody sees the photo any more, also when the deletion fails.
      await photosOf(businessId).withdraw({ memberId });
      await photosOf(businessId).delete({ memberId });
      return true;
    });
  };

  const busy = action !== "idle";
  const captureLabel = action === "capturing" ? "Opening camera…" : hasPhoto ? "Retake photo" : "Add photo";
  return (
    <View style={styles.actions}>
      <ActionButton label={captureLabel} variant="quiet" disabled={busy} onPress={capture} />
      {hasPhoto ? <ActionButton label={action === "removing" ? "Removing…" : "Remove photo"} variant="quiet" disabled={busy} onPress={remove} /> : null}
      <ThemedText tone="muted" style={sharedStyles.note}>
        {hasPhoto ? "Identifies this member at the desk." : "Only add a photo the member agreed to."}
      </ThemedText>
      <StatusLine tone="danger" message={error} />
    </View>
  );
}

function photosOf(businessId: string): ApiClient["memberPhotos"] {
  return gymApi(businessId).memberPhotos;
}

const confirmConsent = () =>
  confirmDialog({
    title: "Use this photo?",
    message: "Confirm the member agreed to have this photo on their record. Your staff account and the time are saved with the consent.",
    confirmLabel: "Confirm photo",
    cancelLabel: "Cancel",
  });

const confirmRemoval = () =>
  confirmDialog({
    title: "Remove this photo?",
    message: "The photo is deleted and the recorded consent is withdrawn.",
    confirmLabel: "Remove",
    cancelLabel: "Keep",
    destructive: true,
  });

const styles = StyleSheet.create({ actions: { gap: spacingTokens.sm } });
