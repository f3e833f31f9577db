import { AlertText } from "@/features/frame/alert-text";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { Revealed } from "@/ui/blocks/pinned-bar";
import type { CheckInOutcome, LiveCheckIn } from "./use-live-check-in";

/** Without a plain retry: what was refused, or is being settled, must not simply go out again. */
const NO_RETRY: readonly CheckInOutcome[] = ["forbidden", "conflict", "bad-request", "not-found", "resolving"];

/** What became of an attempt that is not recorded, with the next step on the same card. */
export function CheckInOutcomePanel({ checkIn, onRefreshContext }: { checkIn: LiveCheckIn; onRefreshContext: () => void }) {
  const { state, saved, outcome, detail } = checkIn;
  const isShown = state.status === "failed" || (saved !== null && outcome === "resolving");
  if (!isShown) return null;
  const mayRetry = !NO_RETRY.includes(outcome) && (!saved || outcome === "resolved-empty");
  return (
    <Revealed>
      <Panel title={titleOf(outcome)}>
        <AlertText text={detail || (state.status === "failed" ? state.message : "")} />
        {saved && outcome !== "resolving" ? (
          <ActionButton label="Resolve saved check-in" variant={mayRetry ? "quiet" : "primary"} onPress={checkIn.resolve} />
        ) : null}
        {!saved && (outcome === "bad-request" || outcome === "not-found") ? (
          <ActionButton label="Refresh member and branches" onPress={onRefreshContext} />
        ) : null}
        {mayRetry ? <ActionButton label={outcome === "resolved-empty" ? "Retry same saved check-in" : "Retry same check-in"} onPress={checkIn.record} /> : null}
      </Panel>
    </Revealed>
  );
}

function titleOf(outcome: CheckInOutcome): string {
  switch (outcome) {
    case "resolving":
      return "Checking saved check-in";
    case "forbidden":
      return "Permission required";
    case "conflict":
      return "Check-in needs resolution";
    default:
      return "Check-in not confirmed";
  }
}
