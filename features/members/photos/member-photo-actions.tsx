/*
 * Shows the buttons to take, retake or remove a member's photo, with a note and a status line
 * below. The hook does the work and says which action is running; labels and the remove button
 * follow from that and from whether the member has photos.
 */
import { StyleSheet, View } from "react-native";
import { ActionButton } from "@/ui/blocks/action-button";
import { StatusLine } from "@/ui/blocks/status-line";
import { Note } from "@/ui/text/note";
import { spacingTokens } from "@/ui/theme/tokens";
import { type PhotoOf, usePhotoActions } from "./use-photo-actions";

export function MemberPhotoActions(photo: PhotoOf) {
  const { running, status, capture, remove } = usePhotoActions(photo);
  const hasPhoto = photo.photoIds.length > 0;
  const captureLabel = running === "capture" ? "Opening camera…" : hasPhoto ? "Retake photo" : "Add photo";
  // Either action blocks both buttons, so a removal cannot be started here during a capture.
  const isBusy = running !== null;
  return (
    <View style={styles.actions}>
      <ActionButton label={captureLabel} variant="quiet" disabled={isBusy} onPress={capture} />
      {hasPhoto ? <ActionButton label={running === "removal" ? "Removing…" : "Remove photo"} variant="quiet" disabled={isBusy} onPress={remove} /> : null}
      <Note kind="caption" text={hasPhoto ? "Identifies this member at the desk." : "Only add a photo the member agreed to."} />
      <StatusLine {...status} />
    </View>
  );
}

const styles = StyleSheet.create({ actions: { gap: spacingTokens.sm } });
