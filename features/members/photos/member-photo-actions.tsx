import { StyleSheet, View } from "react-native";
import { ActionButton } from "@/ui/blocks/action-button";
import { StatusLine } from "@/ui/blocks/status-line";
import { Note } from "@/ui/text/note";
import { spacingTokens } from "@/ui/theme/tokens";
import { type PhotoOf, usePhotoActions } from "./use-photo-actions";

type MemberPhotoActionsProps = PhotoOf & { hasPhoto: boolean };

export function MemberPhotoActions({ hasPhoto, ...photo }: MemberPhotoActionsProps) {
  const { running, error, capture, remove } = usePhotoActions(photo);
  const captureLabel = running === "capture" ? "Opening camera…" : hasPhoto ? "Retake photo" : "Add photo";
  const isBusy = running !== null;
  return (
    <View style={styles.actions}>
      <ActionButton label={captureLabel} variant="quiet" disabled={isBusy} onPress={capture} />
      {hasPhoto ? <ActionButton label={running === "removal" ? "Removing…" : "Remove photo"} variant="quiet" disabled={isBusy} onPress={remove} /> : null}
      <Note kind="caption" text={hasPhoto ? "Identifies this member at the desk." : "Only add a photo the member agreed to."} />
      <StatusLine tone="danger" message={error} />
    </View>
  );
}

const styles = StyleSheet.create({ actions: { gap: spacingTokens.sm } });
