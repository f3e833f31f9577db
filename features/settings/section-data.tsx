import { type ReactNode, useState } from "react";
import { OnlineGate } from "@/ui/loading/online-gate";
import { type OnlineQueryState, useOnlineQuery } from "@/ui/loading/online-query";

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
  const [last, setLast] = useState<Extract<OnlineQueryState<Data>, { status: "ready" }> | null>(null);
  if (query.status === "ready" && query !== last) setLast(query);
  return (
    <OnlineGate state={query.status === "loading" && last ? last : query} what={what} section={section}>
      {(data) => children(data, query.reload)}
    </OnlineGate>
  );
}
