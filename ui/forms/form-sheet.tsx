import { type ReactNode, use } from "react";
import { ScrollView, StyleSheet } from "react-native";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { Sheet } from "@/ui/sheets/sheet";
import { ThemedText } from "@/ui/text/themed-text";
import { spacingTokens } from "@/ui/theme/tokens";

type FormSheetProps = {
  visible: boolean;
  title: string;
  intro?: string;
  /** Not called while `busy`. The sheet never hides itself: the screen sets `visible`. */
  onClose: () => void;
  busy?: boolean;
  closeLabel?: string;
  children?: ReactNode;
};

/** A bottom sheet for a form. A sheet that opens from it belongs among its children, or iOS does not show it. */
export function FormSheet({ visible, title, intro, onClose, busy = false, closeLabel = "Close", children }: FormSheetProps) {
  const bottomInset = use(SafeAreaInsetsContext)?.bottom ?? 0;
  return (
    <Sheet visible={visible} title={title} busy={busy} onClose={onClose}>
      <ScrollView
        style={styles.shrinking}
        contentContainerStyle={[styles.body, { paddingBottom: spacingTokens.lg + bottomInset }]}
        keyboardShouldPersistTaps="handled"
      >
        <Panel title={title}>
          {intro ? (
            <ThemedText kind="caption" tone="muted">
              {intro}
            </ThemedText>
          ) : null}
          {children}
        </Panel>
        <ActionButton label={closeLabel} variant="quiet" disabled={busy} onPress={onClose} />
        {busy ? (
          <ThemedText kind="caption" tone="muted">
            Saving — close is disabled until the request is answered.
          </ThemedText>
        ) : null}
      </ScrollView>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  shrinking: { flexGrow: 0, flexShrink: 1 },
  body: { padding: spacingTokens.lg, gap: spacingTokens.md },
});
