import { mkdirSync } from "node:fs";
import { dirname } from "node:path";
import { DatabaseSync, type StatementSync } from "node:sqlite";
import { Collection } from "./collection";
import type { RecordKind, Stored } from "./record-kind";

const SCHEMA = `
  PRAGMA locking_mode = EXCLUSIVE;
  PRAGMA journal_mode = WAL;
  PRAGMA synchronous = NORMAL;
  CREATE TABLE IF NOT EXISTS records (
    position INTEGER PRIMARY KEY,
    kind TEXT NOT NULL,
    gym TEXT NOT NULL,
    id TEXT NOT NULL,
    value TEXT NOT NULL,
    UNIQUE (kind, gym, id)
  )`;

const EVERYTHING = "*";
const SQLITE_BUSY = 5;

/**
 * All records, in one database file. Reads are answered from memory: a collection (one kind of one gym) is loaded when it is
 * first asked for. Writes go through to the file at once, inside the transaction that `write` opens.
 */
export class Store {
  private readonly database: DatabaseSync;
  private readonly collections = new Map<string, Collection<Stored>>();
  private readonly touched = new Set<string>();
  private readonly upsert: StatementSync;
  private readonly erase: StatementSync;
  private readonly select: StatementSync;
  private writing = false;
  private clearings = 0;

  constructor(file: string) {
    this.database = openFile(file);
    this.upsert = this.database.prepare(
      "INSERT INTO records (kind, gym, id, value) VALUES (?, ?, ?, ?) ON CONFLICT (kind, gym, id) DO UPDATE SET value = excluded.value",
    );
    this.erase = this.database.prepare("DELETE FROM records WHERE kind = ? AND gym = ? AND id = ?");
    this.select = this.database.prepare("SELECT value FROM records WHERE kind = ? AND gym = ? ORDER BY position");
  }

  /** Everything that `work` writes lands together or, when it throws, not at all. `work` never waits for anything. */
  write<T>(work: () => T): T {
    if (this.writing) return work();
    this.writing = true;
    try {
      const result = work();
      if (this.touched.size > 0) this.database.exec("COMMIT");
      return result;
    } catch (error) {
      if (this.database.isTransaction) this.database.exec("ROLLBACK");
      // The file is right again; what memory holds of these collections is not, so they are loaded anew.
      if (this.touched.has(EVERYTHING)) this.collections.clear();
      for (const key of this.touched) this.collections.delete(key);
      throw error;
    } finally {
      this.touched.clear();
      this.writing = false;
    }
  }

  collection<T extends Stored>(kind: RecordKind<T>, gym: string): Collection<T> {
    const key = `${kind.name}/${gym}`;
    let found = this.collections.get(key) as Collection<T> | undefined;
    if (!found) {
      found = new Collection(kind);
      for (const row of this.select.iterate(kind.name, gym)) found.put(JSON.parse(row.value as string));
      this.collections.set(key, found as unknown as Collection<Stored>);
    }
    return found;
  }

  put<T extends Stored>(kind: RecordKind<T>, gym: string, record: T): void {
    const collection = this.collection(kind, gym);
    this.touch(`${kind.name}/${gym}`);
    this.upsert.run(kind.name, gym, record.id, JSON.stringify(record));
    collection.put(record);
  }

  remove<T extends Stored>(kind: RecordKind<T>, gym: string, id: string): void {
    const collection = this.collection(kind, gym);
    this.touch(`${kind.name}/${gym}`);
    this.erase.run(kind.name, gym, id);
    collection.remove(id);
  }

  /** What is held of one kind, whatever the gym. */
  everything(kindName: string): { gym: string; record: Stored }[] {
    const rows = this.database.prepare("SELECT gym, value FROM records WHERE kind = ? ORDER BY position").all(kindName);
    return rows.map((row) => ({ gym: row.gym as string, record: JSON.parse(row.value as string) }));
  }

  /** Another number each time that the records were cleared: what was meant for the former ones must not land in these. */
  get generation(): number {
    return this.clearings;
  }

  /** Removes everything but the records of some kinds. */
  clear(kept: readonly { name: string }[] = []): void {
    this.clearings++;
    this.touch(EVERYTHING);
    const names = kept.map(({ name }) => name);
    this.database.prepare(`DELETE FROM records WHERE kind NOT IN (${names.map(() => "?").join(", ") || "''"})`).run(...names);
    this.collections.clear();
  }

  get isEmpty(): boolean {
    return this.database.prepare("SELECT 1 FROM records LIMIT 1").get() === undefined;
  }

  close(): void {
    this.database.close();
  }

  private touch(key: string): void {
    if (!this.writing) throw new Error(`A record was written outside a transaction: ${key}`);
    if (this.touched.size === 0) this.database.exec("BEGIN IMMEDIATE");
    this.touched.add(key);
  }
}

/** Two servers on one file would each answer from their own memory and record the same request twice. */
function openFile(file: string): DatabaseSync {
  let database: DatabaseSync | undefined;
  try {
    mkdirSync(dirname(file), { recursive: true });
    database = new DatabaseSync(file);
    database.exec(SCHEMA);
    return database;
  } catch (error) {
    database?.close();
    const { errcode, message } = error as Error & { errcode?: number };
    if (errcode === SQLITE_BUSY) throw new Error(`Another server works with the data file ${file}. End it, or choose another file with --data.`);
    throw new Error(`The data file ${file} cannot be used: ${message}. Choose another one with --data.`);
  }
}
