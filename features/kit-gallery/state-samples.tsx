/*
 * Draws the online gate once for each status, then an empty state. All the gates share one
 * counter: a reload from whichever of them raises it, and the ready gate shows it as its data.
 */
import { useState } from "react";
import { Row } from "@/ui/blocks/row";
import { EmptyState } from "@/ui/blocks/state-panels";
import { OnlineGate } from "@/ui/loading/online-gate";
import type { OnlineQueryState } from "@/ui/loading/online-query";

const FAILURES = ["loading", "session-expired", "no-access", "offline", "server"] as const;

export function StatePanelSamples() {
  const [retries, setRetries] = useState(0);
  const common = { refreshing: false, reload: () => setRetries((count) => count + 1) };
  // After two reloads the ready row reads "2"; the others carry null data throughout.
  const states: OnlineQueryState<number>[] = [...FAILURES.map((status) => ({ status, data: null, ...common })), { status: "ready", data: retries, ...common }];
  return (
    <>
      {states.map((state) => (
        <OnlineGate key={state.status} state={state} what="the plan catalog" section="Finance">
          {(count) => <Row label="Retries" value={String(count)} />}
        </OnlineGate>
      ))}
      <EmptyState title="No arrivals yet" detail="Visits recorded today appear here." />
    </>
  );
}
