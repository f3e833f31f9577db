/*
 * Shows a button with a caption below it, and replaces the caption with the scan sheet while that
 * is open.
 */
import { useState } from "react";
import { ActionButton } from "@/ui/blocks/action-button";
import { Note } from "@/ui/text/note";
import { PassScanSheet } from "./pass-scan-sheet";
import type { PassScanProps } from "./use-pass-scan";

/** Opens the scanner. Closing it forgets everything that it held. */
export function PassScanAction(props: PassScanProps) {
  // The sheet is mounted only while this is true. Hiding it instead would keep its state alive.
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <ActionButton variant="quiet" label="Scan pass" onPress={() => setIsOpen(true)} />
      {isOpen ? <PassScanSheet {...props} onClose={() => setIsOpen(false)} /> : <Note kind="caption" text="Check a member in from their QR pass." />}
    </>
  );
}
