/*
 * Translates the sign-in library's generic storage calls into reads and writes of four record
 * kinds. Operations on existing rows select them with find, which gives the expiry of codes in
 * real time; put turns it back into the server's time and drops the fields in NEVER_KEPT. The two
 * shifts must stay opposite, or a code would change its age whenever it is updated.
 */
import { type CleanedWhere, createAdapterFactory } from "better-auth/adapters";
import { accounts, linkedSignIns, sentCodes, sessions } from "@/server/records/accounts";
import type { Clock } from "@/server/store/clock";
import type { RecordKind, Stored } from "@/server/store/record-kind";
import type { Store } from "@/server/store/store";

type Row = Stored & Record<string, unknown>;

/**
 * A further model needs an entry here: the cast in kindOf keeps the compiler from noticing a
 * missing one.
 */
const KINDS: Record<string, RecordKind<never>> = { user: accounts, session: sessions, account: linkedSignIns, verification: sentCodes };

/** Proofs of another service are checked once and never kept. */
const NEVER_KEPT = ["idToken", "accessToken", "refreshToken", "password"];

/** Keeps what the sign-in library stores among the server's own records. */
export function authStorage(store: Store, clock: Clock) {
  const kindOf = (model: string) => KINDS[model] as unknown as RecordKind<Row>;

  // Codes age by the server's clock, while the library goes by the real one.
  const shifted = (row: Row, by: number): Row =>
    by === 0 || row.identifier === undefined ? row : { ...row, expiresAt: new Date(Date.parse(row.expiresAt as string) + by).toISOString() };
  // A code stored to end at 10:05 while the offset is 0 reads as ending at 09:59 once the clock is
  // set six minutes ahead, so the library finds it expired at 10:00 real time.
  const offset = () => clock.time - Date.now();

  const find = (model: string, where: CleanedWhere[] = []): Row[] =>
    store
      .collection(kindOf(model), "")
      .all()
      .map((row) => shifted(row, -offset()))
      .filter((row) => where.every((clause) => matches(row, clause)));
  // Gives back the row as the library passed it, with the dropped fields and the unshifted expiry.
  const put = (model: string, row: Row): Row => {
    const kept = Object.fromEntries(Object.entries(row).filter(([field]) => !NEVER_KEPT.includes(field))) as Row;
    store.write(() => store.put(kindOf(model), "", shifted(kept, offset())));
    return row;
  };
  const remove = (model: string, rows: Row[]) => store.write(() => rows.forEach(({ id }) => void store.remove(kindOf(model), "", id)));
  // The rows come from find and are already in real time, so put shifts them exactly once.
  const change = (model: string, rows: Row[], update: object) => rows.map((row) => put(model, { ...row, ...update }));

  return createAdapterFactory({
    config: { adapterId: "records", adapterName: "Server records", supportsDates: false, supportsBooleans: true, transaction: false },
    adapter: () => ({
      create: async ({ model, data }) => put(model, data as unknown as Row) as never,
      findOne: async ({ model, where }) => (find(model, where)[0] ?? null) as never,
      findMany: async ({ model, where, limit, offset: skipped = 0, sortBy }) => {
        const rows = sortBy ? sorted(find(model, where), sortBy.field, sortBy.direction) : find(model, where);
        return rows.slice(skipped, skipped + limit) as never;
      },
      count: async ({ model, where }) => find(model, where).length,
      update: async ({ model, where, update }) => (change(model, find(model, where).slice(0, 1), update as object)[0] ?? null) as never,
      updateMany: async ({ model, where, update }) => change(model, find(model, where), update).length,
      delete: async ({ model, where }) => remove(model, find(model, where).slice(0, 1)),
      deleteMany: async ({ model, where }) => {
        const rows = find(model, where);
        remove(model, rows);
        return rows.length;
      },
      // Nothing is awaited between finding and removing, so of two requests for the same row only
      // the first receives it.
      consumeOne: async ({ model, where }) => {
        const rows = find(model, where).slice(0, 1);
        remove(model, rows);
        return (rows[0] ?? null) as never;
      },
    }),
  });
}

function matches(row: Row, { field, operator, value, connector }: CleanedWhere): boolean {
  // Clauses are joined by "and" in find; an "or" treated that way would silently give too few
  // rows.
  if (connector === "OR") throw new Error("Alternatives are not supported here.");
  const held = row[field] as string;
  switch (operator) {
    case "eq":
      // A missing field counts as null, so a condition on null finds it too.
      return (held ?? null) === value;
    case "ne":
      return (held ?? null) !== value;
    case "in":
      return (value as unknown[]).includes(held);
    case "lt":
      // Dates arrive as ISO texts, because supportsDates is off, and those compare in the order of
      // time.
      return held < (value as string);
    case "lte":
      return held <= (value as string);
    case "gt":
      return held > (value as string);
    case "gte":
      return held >= (value as string);
    default:
      throw new Error(`The condition "${operator}" is not supported here.`);
  }
}

function sorted(rows: Row[], field: string, direction: "asc" | "desc"): Row[] {
  // Compared as text, which suits ISO dates; of numbers, "10" would come before "9".
  const ascending = rows.toSorted((a, b) => (String(a[field]) < String(b[field]) ? -1 : 1));
  return direction === "asc" ? ascending : ascending.reverse();
}
