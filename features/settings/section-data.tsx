import type { ReactNode } from "react";
import { useLastKnown } from "@/ui/loading/last-known";
import { OnlineGate } from "@/ui/loading/online-gate";
import { useOnlineQuery } from "@/ui/loading/online-query";

type SectionDataProps<Data> = {
  load: () => Promise<Data>;
  /** Another value of one of them starts a fresh read. */
  deps: readonly unknown[];
  /** Follows "Loading ". */
  what: string;
  section: string;
  /** Draws the panel, which calls `reload` after a save of its own. */
  children: (data: Data, reload: () => void) => ReactNode;
};

/** One settings panel with its own live read. The last good data stays while a read runs, also after a failure, but never beside one. */
export function SectionData<Data>({ load, deps, what, section, children }: SectionDataProps<Data>) {
  const query = useOnlineQuery(load, deps);
  const shown = useLastKnown(query.status === "ready" ? query : null, query.status === "loading");
  return (
    <OnlineGate state={shown ?? query} what={what} section={section}>
      {(data) => children(data, query.reload)}
    </OnlineGate>
  );
}
