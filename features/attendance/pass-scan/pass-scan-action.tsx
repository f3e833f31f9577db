import { useState } from "react";
import { ActionButton } from "@/ui/blocks/action-button";
import { ThemedText } from "@/ui/text/themed-text";
import { PassScanSheet } from "./pass-scan-sheet";
import type { PassScanProps } from "./use-pass-scan";

/** Opens the scanner. Closing it forgets everything that it held. */
export function PassScanAction(props: PassScanProps & { timezone: string }) {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <ActionButton variant="quiet" label="Scan pass" onPress={() => setIsOpen(true)} />
      {isOpen ? (
        <PassScanSheet {...props} onClose={() => setIsOpen(false)} />
      ) : (
        <ThemedText kind="caption" tone="muted">
          Check a member in from their QR pass.
        </ThemedText>
      )}
    </>
  );
}
