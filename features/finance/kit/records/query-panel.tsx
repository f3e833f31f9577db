import type { ReactNode } from "react";
import { EmptyState } from "@/ui/blocks/state-panels";
import { OnlineGate } from "@/ui/loading/online-gate";
import type { OnlineQueryState } from "@/ui/loading/online-query";

type QueryPanelProps<Data> = {
  query: OnlineQueryState<Data>;
  /** Follows "Loading ": "cash sessions". */
  what: string;
  /** The area, for the panel about missing access: "Finance". */
  section: string;
  /** Stands in place of the content: the read found nothing. */
  empty?: { title: string; detail: string };
  children: (data: Data) => ReactNode;
};

/** The content of a live read, or what keeps it away. */
export function QueryPanel<Data>({ query, what, section, empty, children }: QueryPanelProps<Data>) {
  return (
    <OnlineGate state={query} what={what} section={section}>
      {empty ? () => <EmptyState {...empty} /> : children}
    </OnlineGate>
  );
}
