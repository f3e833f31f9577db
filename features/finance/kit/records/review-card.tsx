/*
 * Shows the prepared rows of a form under an introduction and hands the same content on as one
 * spoken text.
 */
import type { FinanceAttemptRow } from "@/features/finance/kit/attempt/finance-attempt-store";
import { useSpokenText } from "@/ui/text/live-text";
import { ThemedText } from "@/ui/text/themed-text";
import { ListCard } from "./list-card";
import { RecordRow } from "./record-row";

/** What a form will send, for a last look. */
export function ReviewCard({ intro, rows }: { intro: string; rows: readonly FinanceAttemptRow[] }) {
  useSpokenText(`${intro} ${rows.map(({ label, value }) => `${label}: ${value}`).join(", ")}`);
  // The labels serve as keys, so no two rows of one review may share a label.
  return (
    <>
      <ThemedText kind="label">{intro}</ThemedText>
      <ListCard>
        {rows.map(({ label, value }) => (
          <RecordRow key={label} title={label} value={value} />
        ))}
      </ListCard>
    </>
  );
}
