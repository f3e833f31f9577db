import type { ComponentProps } from "react";
import { Revealed } from "./pinned-bar";
import { StatusLine } from "./status-line";

/** What became of the last save, beside rows with buttons of their own. A failure comes into view; a success leaves all where it is. */
export function OutcomeLine(status: ComponentProps<typeof StatusLine>) {
  const line = <StatusLine {...status} />;
  return status.tone === "danger" && status.message ? <Revealed>{line}</Revealed> : line;
}
