/*
 * Shows a pass token in a sheet that is open for as long as a token is given, and offers to share
 * it as a PDF. Token, name and number come from the caller; the sheet itself holds just the error
 * of the last sharing. The sheet's own closing and the Done button take the same path, which
 * clears that error before the caller is told.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { useOneAtATime } from "@/data/saves/use-one-at-a-time";
import { ActionButton } from "@/ui/blocks/action-button";
import { StatusLine } from "@/ui/blocks/status-line";
import { Sheet } from "@/ui/sheets/sheet";
import { SheetColumn } from "@/ui/sheets/sheet-column";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { spacingTokens } from "@/ui/theme/tokens";
import { sharePassPdf } from "./share-pass-pdf";

type PassTokenSheetProps = {
  /** Null while there is none to show. */
  token: string | null;
  displayName: string;
  memberNumber: string;
  onClose: () => void;
};

export function PassTokenSheet({ token, displayName, memberNumber, onClose }: PassTokenSheetProps) {
  // Turns off the share button and changes its label while a PDF is being prepared. Done stays
  // usable meanwhile, so the sheet can close before sharing has ended.
  const { busy, run } = useOneAtATime();
  const [error, setError] = useState("");
  const share = () =>
    run(async () => {
      // The prop may be null, while `sharePassPdf` takes a string.
      if (!token) return;
      setError("");
      // Null means that nothing went wrong; `??` turns it into a string, which is what the state
      // holds.
      setError((await sharePassPdf({ token, displayName, memberNumber })) ?? "");
    });
  // Where the caller keeps this component mounted with a null token, its state lives on, and an
  // old error would stand under the next token.
  const close = () => {
    setError("");
    onClose();
  };
  return (
    <Sheet visible={token !== null} title="Pass token" place="middle" motion="fade" onClose={close}>
      <View style={styles.sheet}>
        <SheetColumn>
          <ThemedText kind="heading" role="heading" aria-level={2}>
            Pass token
          </ThemedText>
          {/* Staff may have gone on to another tab by now. */}
          <ThemedText kind="body">{`${displayName} · ${memberNumber}`}</ThemedText>
          <ThemedText kind="body" strong selectable style={styles.token}>
            {token}
          </ThemedText>
          <StatusLine tone="danger" message={error} />
          <Note text="Shown once. It is not stored on this phone and cannot be shown again — replace the pass if it is lost." />
          <ActionButton label={busy ? "Preparing…" : "Print / Share pass"} variant="quiet" disabled={busy} onPress={share} />
          <ActionButton label="Done" onPress={close} />
        </SheetColumn>
      </View>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  sheet: { flexShrink: 1, paddingTop: spacingTokens.lg },
  // Letters that stand apart are never drawn as one sign.
  token: { letterSpacing: 0.5 },
});
