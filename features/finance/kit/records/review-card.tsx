import type { FinanceAttemptRow } from "@/features/finance/kit/attempt/finance-attempt-store";
import { ThemedText } from "@/ui/text/themed-text";
import { ListCard } from "./list-card";
import { RecordRow } from "./record-row";

/** What a form will send, for a last look. */
export function ReviewCard({ intro, rows }: { intro: string; rows: readonly FinanceAttemptRow[] }) {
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
