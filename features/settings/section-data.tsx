import type { ReactNode } from "react";
import { useLastKnown } from "@/ui/loading/last-known";
import { OnlineGate } from "@/ui/loading/online-gate";
import { type AmendableQuery, useOnlineQuery } from "@/ui/loading/online-query";

type SectionProps<Data> = {
  /** Follows "Loading ". */
  what: string;
  section: string;
  /** Draws the panel. */
  children: (data: Data, amend: AmendableQuery<Data>["amend"]) => ReactNode;
};

type SectionDataProps<Data> = SectionProps<Data> & {
  load: () => Promise<Data>;
  /** Another value of one of them starts a fresh read. */
  deps: readonly unknown[];
};

/** One settings panel with its own live read. */
export function SectionData<Data>({ load, deps, ...section }: SectionDataProps<Data>) {
  return <ReadSection query={useOnlineQuery(load, deps)} {...section} />;
}

/** A panel whose read another one shares. The last good data stays while a read runs, also after a failure, but never beside one. */
export function ReadSection<Data>({ query, children, ...texts }: SectionProps<Data> & { query: AmendableQuery<Data> }) {
  const shown = useLastKnown(query.status === "ready" ? query : null, query.status === "loading");
  return (
    <OnlineGate state={shown ?? query} {...texts}>
      {(data) => children(data, query.amend)}
    </OnlineGate>
  );
}
