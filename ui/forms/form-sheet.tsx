import type { ReactNode } from "react";
import { ActionButton } from "@/ui/blocks/action-button";
import { TitledSheet } from "@/ui/sheets/titled-sheet";
import { Note } from "@/ui/text/note";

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

/**
 * A bottom sheet for a form. Its main action and what became of it stand in a `PinnedBar`, always in view. A sheet that opens
 * from it belongs among its children, or iOS does not show it.
 */
export function FormSheet({ intro, closeLabel = "Close", children, ...sheet }: FormSheetProps) {
  const { busy = false, onClose } = sheet;
  return (
    <TitledSheet
      {...sheet}
      tallest="92%"
      wayOut={<ActionButton label={closeLabel} variant="quiet" disabled={busy} onPress={onClose} />}
      notice={busy ? <Note kind="caption" text="Saving — close is disabled until the request is answered." /> : null}
    >
      {intro ? <Note kind="caption" text={intro} /> : null}
      {children}
    </TitledSheet>
  );
}
