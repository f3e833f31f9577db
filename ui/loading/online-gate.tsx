import type { ReactNode } from "react";
import { LoadingState, NoAccessState, OfflineState, ServerState, SessionExpiredState } from "@/ui/blocks/state-panels";
import { StatusLine } from "@/ui/blocks/status-line";
import type { OnlineQueryState } from "./online-query";

/** Whoever has just saved something would take the failure for that of the save, and enter it once more. */
const SAVED_COPY = "What you saved is recorded, although this screen can't be loaded now.";

type OnlineGateProps<Data> = {
  state: OnlineQueryState<Data>;
  /** For the loading line: "today's arrivals". */
  what: string;
  /** For the sentence about missing access: "Attendance". */
  section: string;
  children: (data: Data) => ReactNode;
};

/** Shows the section once its data is there, else what keeps it away. Everything inside, open sheets included, goes when a reload fails. */
export function OnlineGate<Data>({ state, what, section, children }: OnlineGateProps<Data>) {
  switch (state.status) {
    case "loading":
      return <LoadingState what={what} />;
    case "session-expired":
      return <SessionExpiredState />;
    case "no-access":
      return <NoAccessState section={section} />;
    case "offline":
    case "server":
      return (
        <>
          <StatusLine message={state.lacksSave ? SAVED_COPY : null} />
          {state.status === "offline" ? <OfflineState onRetry={state.reload} /> : <ServerState onRetry={state.reload} />}
        </>
      );
    case "ready":
      return <>{children(state.data)}</>;
  }
}
