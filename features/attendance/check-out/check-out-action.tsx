import { StyleSheet, View } from "react-native";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { StatusLine } from "@/ui/blocks/status-line";
import { ThemedText } from "@/ui/text/themed-text";
import { spacingTokens } from "@/ui/theme/tokens";
import { type CheckOutProps, useCheckOut } from "./use-check-out";

/** Checks one open visit out. */
export function CheckOutAction<Visit>(props: CheckOutProps<Visit>) {
  const { status, busy, press } = useCheckOut(props);
  if (status?.status === "reading") {
    return (
      <View style={styles.reading}>
        <LoadingBlock what="any saved check-out" />
      </View>
    );
  }
  if (status?.status === "done") {
    return (
      <ThemedText kind="label" tone="success">
        {status.message}
      </ThemedText>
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
