/*
 * Puts `node:sqlite` behind the calls of the phones' native SQLite module, on real files in a
 * temporary folder. A database prepares into a statement object, whose runs then share one
 * iterator as their cursor. Paths of open connections are noted for the whole module, so that
 * deleting an open file is refused.
 */
import { existsSync, mkdirSync, mkdtempSync, readdirSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { basename, join } from "node:path";
import { DatabaseSync, type SQLInputValue, type StatementSync } from "node:sqlite";

type Row = unknown[];

/**
 * One entry per connection: a path opened twice stays undeletable until both are closed.
 */
const openPaths: string[] = [];

class NativeDatabase {
  readonly connection: DatabaseSync;

  constructor(readonly path: string) {
    this.connection = new DatabaseSync(path, { timeout: 0 });
    openPaths.push(path);
  }

  async initAsync() {}

  async prepareAsync(statement: NativeStatement, sql: string) {
    if (!this.connection.isOpen) throw new Error("Access to closed resource");
    statement.prepared = this.connection.prepare(sql.replace("PRAGMA cipher_version", "SELECT '4' AS cipher_version"));
    statement.prepared.setReturnArrays(true);
  }

  async closeAsync() {
    this.connection.close();
    // Closing twice throws one line earlier; otherwise an index of -1 would remove another
    // connection's entry.
    openPaths.splice(openPaths.indexOf(this.path), 1);
  }
}

/** Runs and steps as the phones' module does: one cursor, and a failure that finalizing reports once more. */
class NativeStatement {
  prepared!: StatementSync;
  /**
   * Lets a step before the first run find no row. An array's iterator has no `return`, hence the
   * optional calls.
   */
  private rows: Iterator<Row> = [][Symbol.iterator]();
  private failure: unknown;

  async runAsync(_database: NativeDatabase, params: Record<string, SQLInputValue>, blobs: Record<string, Uint8Array>) {
    this.failure = undefined;
    this.rows.return?.();
    try {
      const byPlace = { ...params, ...blobs };
      // Blobs arrive apart from the other values, both keyed by place: { 0: "a", 2: "c" } and { 1:
      // bytes } bind as "a", bytes, "c".
      const values = Object.keys(byPlace).map((_, place) => byPlace[place] as SQLInputValue);
      this.rows = this.prepared.iterate(...values) as unknown as Iterator<Row>;
      // The first step happens here, so a write takes effect and a failure shows without any
      // further call.
      const first = this.rows.next();
      return { lastInsertRowId: 0, changes: 0, firstRowValues: first.done ? [] : first.value };
    } catch (failure) {
      this.failure = failure;
      throw failure;
    }
  }

  async stepAsync() {
    const row = this.rows.next();
    return row.done ? null : row.value;
  }

  /**
   * Gives what is left after the row that `runAsync` handed out: of three rows, the second and
   * third.
   */
  async getAllAsync() {
    const rows: Row[] = [];
    for (let row = this.rows.next(); !row.done; row = this.rows.next()) rows.push(row.value);
    return rows;
  }

  async resetAsync() {
    this.rows.return?.();
  }

  async getColumnNamesAsync() {
    return this.prepared.columns().map(({ name }) => name);
  }

  async finalizeAsync() {
    this.rows.return?.();
    if (this.failure) throw this.failure;
  }
}

/** The native module of the phones' SQLite on this machine's own, without encryption, whatever it says of its cipher. */
export function phoneSqliteIn(folder: string) {
  return {
    defaultDatabaseDirectory: folder,
    bundledExtensions: {},
    NativeDatabase,
    NativeStatement,
    ensureDatabasePathExistsAsync: async () => void mkdirSync(folder, { recursive: true }),
    async deleteDatabaseAsync(path: string) {
      if (openPaths.includes(path)) throw new Error(`Unable to delete database '${path}' that is currently open. Close it prior to deletion.`);
      if (!existsSync(path)) throw new Error(`Database '${path}' not found`);
      // Side files are often absent, which `force` lets pass.
      for (const ending of ["", "-journal", "-wal", "-shm"]) rmSync(path + ending, { force: true });
    },
  };
}

const folder = mkdtempSync(join(tmpdir(), "phone-sqlite-"));

export const phoneSqlite = phoneSqliteIn(folder);

/** The part of the phones' file module that lists the database folder. */
export const phoneFiles = {
  Paths: { document: folder },
  Directory: class {
    /**
     * True from the start, since the folder is made when this module loads; the path given to the
     * constructor is ignored.
     */
    exists = true;
    list = () => readdirSync(folder).map((name) => ({ name: basename(name) }));
  },
};
