import { useMemo, useRef, useState } from "react";
import { type OnlineQueryState, useOnlineQuery } from "./online-query";

export type Page<Item> = { items: readonly Item[]; nextCursor: string | null };

/** "end" when no cursor leads on. */
export type MorePages = "end" | "idle" | "loading" | "failed";

type FurtherPagesOptions<Item> = {
  /** What the pages belong to: another key drops the further ones. */
  listKey: string;
  first: Page<Item> | null;
  idOf: (item: Item) => string;
  /** Null when nothing is to be said of a failure: somebody else has dealt with it. */
  loadPage: (cursor: string, shown: number) => Promise<Page<Item> | null>;
};

type Further<Item> = {
  listKey: string;
  /** The first page that they follow, as it was read last; null until the second page is asked for. */
  after: readonly Item[] | null;
  items: readonly Item[];
  cursor?: string | null;
  status: "idle" | "loading" | "failed";
};

const NONE = { after: null, items: [], status: "idle" } as const;

/** Reads on by cursor. A first page that is read anew keeps the further ones, so that the place in the list is kept. */
export function useFurtherPages<Item>({ listKey, first, idOf, loadPage }: FurtherPagesOptions<Item>) {
  const [held, setHeld] = useState<Further<Item>>({ listKey, ...NONE });
  let further = held.listKey === listKey ? held : { listKey, ...NONE };
  const newest = first?.items ?? null;
  if (newest && further.after && further.after !== newest) {
    const items = itemsBelow(newest, [...further.after, ...further.items], idOf);
    further = items ? { ...further, after: newest, items } : { listKey, ...NONE };
    setHeld(further);
  }
  const cursor = further.cursor === undefined ? (first?.nextCursor ?? null) : further.cursor;
  const items = useMemo(() => newest && [...newest, ...further.items], [newest, further.items]);
  /** The list whose next page is on its way: a second tap comes before the next drawing. */
  const loading = useRef<string | null>(null);

  async function loadMore(): Promise<void> {
    if (!cursor || loading.current === listKey) return;
    loading.current = listKey;
    setHeld({ ...further, after: newest, status: "loading" });
    // Further pages that were dropped meanwhile don't take this one.
    const settle = (change: (pages: Further<Item>) => Further<Item>) =>
      setHeld((pages) => (pages.listKey === listKey && pages.status === "loading" ? change(pages) : pages));
    try {
      const page = await loadPage(cursor, items?.length ?? 0);
      settle((pages) => {
        if (!page) return { ...pages, status: "idle" };
        // An item that came meanwhile may have moved others on to this page.
        const added = without([...(pages.after ?? []), ...pages.items], page.items, idOf);
        return { ...pages, items: [...pages.items, ...added], cursor: page.nextCursor, status: "idle" };
      });
    } catch {
      settle((pages) => ({ ...pages, status: "failed" }));
    } finally {
      if (loading.current === listKey) loading.current = null;
    }
  }

  const more: MorePages = cursor ? further.status : "end";
  return { items, more, loadMore };
}

/**
 * What stays below a first page that was read anew: all that followed its last item, also what new items have pushed out of the page.
 * Null when it knows none of the old items, so that there may be others between it and them.
 */
function itemsBelow<Item>(first: readonly Item[], before: readonly Item[], idOf: (item: Item) => string): Item[] | null {
  const places = new Map(before.map((item, place) => [idOf(item), place]));
  const last = first.findLast((item) => places.has(idOf(item)));
  return last ? without(first, before.slice(places.get(idOf(last))! + 1), idOf) : null;
}

function without<Item>(known: readonly Item[], items: readonly Item[], idOf: (item: Item) => string): Item[] {
  const ids = new Set(known.map(idOf));
  return items.filter((item) => !ids.has(idOf(item)));
}

/** `data` is the first page, for an `OnlineGate`; `items` holds the further ones too. */
export type Pages<Item> = OnlineQueryState<Page<Item>> & { items: readonly Item[]; more: MorePages; loadMore: () => void };

type PagesOptions<Item> = { load: (cursor: string | null) => Promise<Page<Item>>; idOf: (item: Item) => string; keys: readonly string[] };

/** A live list that is read page by page; its first page has the states of every live read. */
export function usePages<Item>({ load, idOf, keys }: PagesOptions<Item>): Pages<Item> {
  const query = useOnlineQuery(() => load(null), keys);
  const { items, more, loadMore } = useFurtherPages({ listKey: JSON.stringify(keys), first: query.data, idOf, loadPage: load });
  return { ...query, items: items ?? [], more, loadMore: () => void loadMore() };
}
