type PlaceOf<T> = (row: T) => { at: string; id: string };

type Page<T> = { rows: T[]; nextCursor: string | null };

/**
 * One page of rows, the newest first. The cursor is the place of the page's last row (its time and id), so a row that is
 * added or removed between two pages neither repeats nor hides another.
 */
export function newestFirst<T>(rows: readonly T[], placeOf: PlaceOf<T>, { cursor, limit }: { cursor?: string; limit: number }): Page<T> {
  const placed = rows.map((row) => ({ row, place: `${placeOf(row).at}/${placeOf(row).id}` }));
  const following = placed.filter(({ place }) => cursor === undefined || place < cursor).sort((a, b) => (a.place < b.place ? 1 : -1));
  const page = following.slice(0, limit);
  return { rows: page.map(({ row }) => row), nextCursor: following.length > limit ? (page.at(-1)?.place ?? null) : null };
}

type ListedRows<T> = {
  limit: number;
  isOpen: (row: T) => boolean;
  /** There may be many of these, which nobody ever settles: they leave half of the list to the newest rows. */
  isUnsettled?: (row: T) => boolean;
};

/**
 * What a list without pages holds, the newest first. It leaves out settled rows before any open one, however old: nobody could
 * settle what no list shows.
 */
export function newestAndOpen<T>(rows: readonly T[], placeOf: PlaceOf<T>, { limit, isOpen, isUnsettled = () => false }: ListedRows<T>): T[] {
  const { rows: all } = newestFirst(rows, placeOf, { limit: rows.length });
  if (all.length <= limit) return all;
  const byNeed = new Set([...all.filter(isOpen), ...all.slice(0, limit / 2), ...all.filter(isUnsettled), ...all]);
  const listed = new Set([...byNeed].slice(0, limit));
  return all.filter((row) => listed.has(row));
}
