import { ENTITY_TABLES } from "@/data/local/schema";
import type { StaffDb } from "@/data/local/staff-db";
import type { SqlRow, SqlValue } from "@/platform/database/database-types";

/** The unsent saves that a damaged copy still gives: its outbox, and the rows that they hold in other tables. */
export type SavesLeft = {
  rows: { table: string; row: SqlRow }[];
  /** The outbox was read to its end. */
  isWhole: boolean;
};

/** Null for what lies on a damaged page. */
type Read = (sql: string, params?: SqlValue[]) => Promise<SqlRow[] | null>;

/** Never fails: a file that does not open gives nothing. */
export async function readSavesLeft(open: () => Promise<StaffDb>): Promise<SavesLeft> {
  let db: StaffDb | null = null;
  const close = async () => {
    await db?.close().catch(() => undefined);
    db = null;
  };
  const read: Read = async (sql, params) => {
    try {
      db ??= await open();
      return await db.queryAll(sql, params);
    } catch {
      // A phone's connection that has met a damaged page reads nothing more.
      await close();
      return null;
    }
  };

  const { saves, isWhole } = await readOutbox(read);
  const rows = saves.map((row) => ({ table: "outbox", row }));
  for (const held of (await read("SELECT * FROM pending_local_ids")) ?? []) {
    // Of a save that is gone they would stay for good: no pull may touch them.
    if (!saves.some((save) => holds(save, String(held.row_id)))) continue;
    rows.push({ table: "pending_local_ids", row: held });
    const table = ENTITY_TABLES.find((name) => name === held.table_name);
    const [row] = (table && (await read(`SELECT * FROM ${table} WHERE id = ?`, [held.row_id ?? null]))) ?? [];
    if (table && row) rows.push({ table, row });
  }
  await close();
  return { rows, isWhole };
}

/** The row is the save's own and has its key in the id, or the save names it. */
function holds(save: SqlRow, rowId: string): boolean {
  return rowId.includes(String(save.id)) || JSON.stringify(save).includes(rowId);
}

async function readOutbox(read: Read): Promise<{ saves: SqlRow[]; isWhole: boolean }> {
  const all = await read("SELECT * FROM outbox NOT INDEXED");
  if (all) return { saves: all, isWhole: true };
  // One by one from both ends: a damaged page hides only the saves on it.
  const found = new Map<number, SqlRow>();
  for (const { beyond, order, start } of [
    { beyond: ">", order: "ASC", start: 0 },
    { beyond: "<", order: "DESC", start: Number.MAX_SAFE_INTEGER },
  ]) {
    const next = `SELECT rowid AS place, * FROM outbox NOT INDEXED WHERE rowid ${beyond} ? ORDER BY rowid ${order} LIMIT 1`;
    for (let last = start; ; ) {
      const [row] = (await read(next, [last])) ?? [];
      if (!row) break;
      const { place, ...save } = row;
      last = Number(place);
      found.set(last, save);
    }
  }
  return { saves: [...found.values()], isWhole: false };
}

/** Into a new copy: all of them or none. */
export function writeSavesLeft(db: StaffDb, { rows }: SavesLeft): Promise<void> {
  return db.transaction(async () => {
    for (const { table, row } of rows) {
      const columns = Object.keys(row);
      await db.exec(`INSERT INTO ${table} (${columns.join(", ")}) VALUES (${columns.map(() => "?").join(", ")})`, Object.values(row));
    }
  });
}
