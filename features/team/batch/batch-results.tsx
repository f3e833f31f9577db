/*
 * Shows how a batch ended: the summary, one line per item that was tried, and a way out. The forms
 * supply the words for the outcomes, while the tones are the same for both.
 */
import { ResultLine } from "@/features/team/result-line";
import { ActionButton } from "@/ui/blocks/action-button";
import { ThemedText } from "@/ui/text/themed-text";
import type { StatusTone } from "@/ui/theme/theme";
import type { BatchOutcome } from "./batch-rules";
import type { BatchResult } from "./use-batch";

type BatchResultsProps = {
  result: BatchResult;
  labels: Record<BatchOutcome, string>;
  /** Shown when a lost session or right ended the run early. */
  stopNote?: string;
  onDone: () => void;
};

/**
 * Typed as a full Record, so a new outcome does not compile until it has a tone. Already is
 * neutral because nothing went wrong and nothing changed.
 */
const TONES: Record<BatchOutcome, StatusTone> = { applied: "success", already: "neutral", refused: "danger" };

export function BatchResults({ result, labels, stopNote, onDone }: BatchResultsProps) {
  return (
    <>
      <ThemedText kind="body" strong aria-live="polite">
        {result.summary}
      </ThemedText>
      {result.lines.map(({ key, text, outcome, copy }) => (
        <ResultLine key={key} label={labels[outcome]} tone={TONES[outcome]} text={text} detail={copy} />
      ))}
      {stopNote && result.unsent.length > 0 ? (
        <ThemedText kind="body" tone="muted">
          {stopNote}
        </ThemedText>
      ) : null}
      <ActionButton label="Done" variant="quiet" onPress={onDone} />
    </>
  );
}
