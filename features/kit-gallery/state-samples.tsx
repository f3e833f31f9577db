import { useState } from "react";
import { OnlineGate } from "@/ui/online-gate";
import type { OnlineQueryState } from "@/ui/online-query";
import { Row } from "@/ui/row";
import { EmptyState } from "@/ui/state-panels";

const FAILURES = ["loading", "session-expired", "no-access", "offline", "server"] as const;

export function StatePanelSamples() {
  const [retries, setRetries] = useState(0);
  const common = { refreshing: false, reload: () => setRetries((count) => count + 1) };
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
