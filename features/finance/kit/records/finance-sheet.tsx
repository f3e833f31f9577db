import type { ReactNode } from "react";
import { TitledSheet } from "@/ui/sheets/titled-sheet";

type FinanceSheetProps = {
  title: string;
  visible: boolean;
  onClose: () => void;
  /** For one over another sheet: see `useInnerSheet`. */
  onClosed?: () => void;
  children: ReactNode;
};

/**
 * A form or a record over its list. It closes at any time, also while a write is under way: what becomes of that is told when it is
 * not saved, and shows again when the form is opened anew. What was typed is gone then.
 */
export function FinanceSheet(sheet: FinanceSheetProps) {
  return <TitledSheet {...sheet} closeBeside={`Close ${sheet.title}`} />;
}
