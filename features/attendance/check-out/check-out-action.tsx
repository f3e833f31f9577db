import { StyleSheet, View } from "react-native";
import { OFFLINE_SAVED_COPY } from "@/data/outbox/outbox";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { StatusLine } from "@/ui/blocks/status-line";
import { ThemedText } from "@/ui/text/themed-text";
import { spacingTokens } from "@/ui/theme/tokens";
import { type CheckOutProps, useCheckOut } from "./use-check-out";

type CheckOutActionProps<Visit> = CheckOutProps<Visit> & {
  /** Its check-out is on this phone and goes out by itself, whichever control it was pressed on. */
  isWaiting: boolean;
};

/** Checks one open visit out. */
export function CheckOutAction<Visit>({ isWaiting, ...props }: CheckOutActionProps<Visit>) {
  const { status, busy, press } = useCheckOut(props);
  const end = status?.status === "done" ? status.message : isWaiting ? OFFLINE_SAVED_COPY : null;
  if (end) {
    return (
      <ThemedText kind="label" tone="success">
        {end}
      </ThemedText>
    );
  }
  if (status?.status === "reading") {
    return (
      <View style={styles.reading}>
        <LoadingBlock what="any saved check-out" />
      </View>
    );
  }
  const label = busy ? "Checking out…" : status?.status === "unresolved" ? "Retry same check-out" : "Check out";
  return (
    <View style={{ gap: spacingTokens.sm }}>
      {props.isOver ? null : <ActionButton label={label} spokenLabel={`${label}: ${props.memberName}`} disabled={busy} onPress={press} />}
      <StatusLine message={status?.message} />
    </View>
  );
}

// The line that stands while a visit is read is as high as the button that follows, or a list would jump with every visit that comes into view.
const styles = StyleSheet.create({ reading: { minHeight: 44, justifyContent: "center" } });
