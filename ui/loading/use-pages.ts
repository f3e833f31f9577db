import { useEffect, useMemo, useRef, useState } from "react";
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

type Further<Item> = { listKey: string; items: readonly Item[]; cursor?: string | null; status: "idle" | "loading" | "failed" };

/** Reads on by cursor. A first page that is read anew keeps the further ones, so that the place in the list is kept. */
export function useFurtherPages<Item>({ listKey, first, idOf, loadPage }: FurtherPagesOptions<Item>) {
  const nothing = useMemo<Further<Item>>(() => ({ listKey, items: [], status: "idle" }), [listKey]);
  const [held, setHeld] = useState(nothing);
  const further = held.listKey === listKey ? held : nothing;
  const cursor = further.cursor === undefined ? (first?.nextCursor ?? null) : further.cursor;
  // An item that came meanwhile moves the others on to the next page.
  // biome-ignore lint/correctness/useExhaustiveDependencies: an id never depends on the drawing
  const items = useMemo(
    () => (first ? [...new Map([...first.items, ...further.items].map((item) => [idOf(item), item])).values()] : null),
    [first, further.items],
  );
  /** The list whose next page is on its way: a second tap comes before the next drawing. */
  const loading = useRef<string | null>(null);
  const mounted = useRef(true);
  useEffect(() => {
    mounted.current = true;
    return () => {
      mounted.current = false;
    };
  }, []);

  async function loadMore(): Promise<void> {
    if (!cursor || loading.current === listKey) return;
    loading.current = listKey;
    setHeld({ ...further, status: "loading" });
    const settle = (change: (pages: Further<Item>) => Further<Item>) => {
      if (mounted.current) setHeld((pages) => (pages.listKey === listKey ? change(pages) : pages));
    };
    try {
      const page = await loadPage(cursor, items?.length ?? 0);
      settle((pages) => (page ? { ...pages, items: [...pages.items, ...page.items], cursor: page.nextCursor, status: "idle" } : { ...pages, status: "idle" }));
    } catch {
      settle((pages) => ({ ...pages, status: "failed" }));
    } finally {
      if (loading.current === listKey) loading.current = null;
    }
  }

  const more: MorePages = cursor ? further.status : "end";
  return { items, more, loadMore };
}

export type Pages<Item> = Omit<OnlineQueryState<Page<Item>>, "data"> & { items: readonly Item[]; more: MorePages; loadMore: () => void };

type PagesOptions<Item> = { load: (cursor: string | null) => Promise<Page<Item>>; idOf: (item: Item) => string; keys: readonly string[] };

/** A live list that is read page by page; its first page has the states of every live read. */
export function usePages<Item>({ load, idOf, keys }: PagesOptions<Item>): Pages<Item> {
  const { data, ...query } = useOnlineQuery(() => load(null), keys);
  const { items, more, loadMore } = useFurtherPages({ listKey: JSON.stringify(keys), first: data, idOf, loadPage: load });
  return { ...query, items: items ?? [], more, loadMore: () => void loadMore() };
}
