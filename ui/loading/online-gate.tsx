import type { ReactNode } from "react";
import { LoadingState, NoAccessState, OfflineState, ServerState, SessionExpiredState } from "@/ui/blocks/state-panels";
import { MissingSave } from "./missing-save";
import type { OnlineQueryState } from "./online-query";

type OnlineGateProps<Data> = {
  state: OnlineQueryState<Data>;
  /** For the loading line: "today's arrivals". */
  what: string;
  /** For the sentence about missing access: "Attendance". */
  section: string;
  /** Nobody looks there for what they have just saved. */
  isFigures?: boolean;
  children: (data: Data) => ReactNode;
};

/** Shows the section once its data is there, else what keeps it away. Everything inside, open sheets included, goes when a reload fails. */
export function OnlineGate<Data>(props: OnlineGateProps<Data>) {
  return (
    <>
      <MissingSave isMissing={props.state.lacksSave && !props.isFigures} />
      {drawState(props)}
    </>
  );
}

function drawState<Data>({ state, what, section, children }: OnlineGateProps<Data>): ReactNode {
  switch (state.status) {
    case "loading":
      return <LoadingState what={what} />;
    case "session-expired":
      return <SessionExpiredState />;
    case "no-access":
      return <NoAccessState section={section} />;
    case "offline":
      return <OfflineState onRetry={state.reload} />;
    case "server":
      return <ServerState onRetry={state.reload} />;
    case "ready":
      return children(state.data);
  }
}
