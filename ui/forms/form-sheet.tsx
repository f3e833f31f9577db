import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { Sheet } from "@/ui/sheets/sheet";
import { SheetColumn } from "@/ui/sheets/sheet-column";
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

/** A bottom sheet for a form. A sheet that opens from it belongs among its children, or iOS does not show it; a `PinnedBar` there stays in view. */
export function FormSheet({ visible, title, intro, onClose, busy = false, closeLabel = "Close", children }: FormSheetProps) {
  return (
    <Sheet visible={visible} title={title} busy={busy} onClose={onClose}>
      <SheetColumn>
        <View style={styles.top}>
          <Panel title={title}>
            {intro ? (
              <ThemedText kind="caption" tone="muted">
                {intro}
              </ThemedText>
            ) : null}
            {children}
          </Panel>
        </View>
        <ActionButton label={closeLabel} variant="quiet" disabled={busy} onPress={onClose} />
        {busy ? (
          <ThemedText kind="caption" tone="muted">
            Saving — close is disabled until the request is answered.
          </ThemedText>
        ) : null}
      </SheetColumn>
    </Sheet>
  );
}

const styles = StyleSheet.create({ top: { paddingTop: spacingTokens.lg } });
