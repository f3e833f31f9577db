/*
 * Shows the card for an attempt that is being resolved or has failed, and renders nothing in other
 * states. The problem, the message and the phone's note together decide the title, the text and
 * the buttons. The buttons only call back into the live check-in or the parent, so the card holds
 * no state of its own.
 */
import { AlertText } from "@/features/frame/alert-text";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { Revealed } from "@/ui/blocks/pinned-bar";
import { NOT_CONFIRMED_TITLE, RESOLVING_COPY } from "./check-in-copy";
import { type CheckInProblem, maySubmit } from "./check-in-state";
import type { LiveCheckIn } from "./use-live-check-in";

/** What became of an attempt that is not recorded, with the next step on the same card. */
export function CheckInOutcomePanel({ checkIn, onRefreshContext }: { checkIn: LiveCheckIn; onRefreshContext: () => void }) {
  const { state, record, resolve } = checkIn;
  if (state.status === "resolving") {
    return (
      <Revealed>
        <Panel title="Checking saved check-in">
          <AlertText text={RESOLVING_COPY} />
        </Panel>
      </Revealed>
    );
  }
  if (state.status !== "failed") return null;
  const { problem, message, saved } = state;
  // With a saved note and "unavailable" this is false, so resolving is the only step and its
  // button is primary. After "resolved-empty" it is true even with a note: both buttons show and
  // resolving turns quiet.
  const mayRetry = maySubmit(state);
  return (
    <Revealed>
      <Panel title={titleOf(problem)}>
        <AlertText text={message} />
        {saved ? <ActionButton label="Resolve saved check-in" variant={mayRetry ? "quiet" : "primary"} onPress={resolve} /> : null}
        {!saved && (problem === "bad-request" || problem === "not-found") ? (
          <ActionButton label="Refresh member and branches" onPress={onRefreshContext} />
        ) : null}
        {mayRetry ? <ActionButton label={problem === "resolved-empty" ? "Retry same saved check-in" : "Retry same check-in"} onPress={record} /> : null}
      </Panel>
    </Revealed>
  );
}

function titleOf(problem: CheckInProblem): string {
  switch (problem) {
    case "forbidden":
      return "Permission required";
    case "conflict":
      return "Check-in needs resolution";
    // The remaining problems share one title; the message in the state tells them apart.
    default:
      return NOT_CONFIRMED_TITLE;
  }
}
