/*
 * Shows the results of a run of applyChanges: the summary, a line with a pill for each step that
 * was sent, and the steps that were not. It keeps no state and sends nothing; both buttons only
 * call back to the page.
 */
import { notSentCopy } from "@/features/team/model/team-write-failure";
import { ResultLine } from "@/features/team/result-line";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { Revealed } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { ThemedText } from "@/ui/text/themed-text";
import type { StatusTone } from "@/ui/theme/theme";
import type { ApplyResults } from "./apply-changes";
import type { ApplyOutcome } from "./permission-texts";

/**
 * Every outcome needs its entry, or the table does not compile. An unknown step gets a warning and
 * not the tone of a refusal, since it may have taken effect.
 */
const PILLS: Record<ApplyOutcome, { label: string; tone: StatusTone }> = {
  applied: { label: "Applied", tone: "success" },
  already: { label: "Already", tone: "neutral" },
  unknown: { label: "Unconfirmed", tone: "warning" },
  refused: { label: "Refused", tone: "danger" },
};

type ApplyResultsPanelProps = { results: ApplyResults; onDismiss: () => void; onBack: () => void };

/**
 * Sent lines are keyed by their step, unsent ones by their text, so the descriptions of unsent
 * steps have to differ. If the last step ends the run, the note about stopping appears without any
 * unsent steps below it.
 */
export function ApplyResultsPanel({ results, onDismiss, onBack }: ApplyResultsPanelProps) {
  return (
    <Revealed>
      <Panel title="Result">
        <StatusLine message={results.summary} />
        {results.lines.map(({ key, text, outcome, detail }) => (
          <ResultLine key={key} {...PILLS[outcome]} text={text} detail={detail} />
        ))}
        {results.stopped ? (
          <ThemedText kind="body" tone="muted">
            The batch stopped at the refusal or the unconfirmed change; later changes were not sent. Review the list above and apply again.
          </ThemedText>
        ) : null}
        {results.remaining.map((text) => (
          <ThemedText key={text} kind="label" tone="muted">
            {notSentCopy(text)}
          </ThemedText>
        ))}
        <ActionButton label="Dismiss results" variant="quiet" onPress={onDismiss} />
        <ActionButton label="Back to the roster" variant="quiet" onPress={onBack} />
      </Panel>
    </Revealed>
  );
}
