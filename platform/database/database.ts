import { Directory, Paths } from "expo-file-system";
import { deleteDatabaseAsync, openDatabaseAsync, type SQLiteStatement } from "expo-sqlite";
import { runTransaction } from "./database-transaction";
import type { DriverDb, SqlValue } from "./database-types";
import { isWorthKeeping, KeptStatements } from "./kept-statements";
import { Turns } from "./turns";

/** Opens a database file by its name alone; a new one is made empty. */
export async function openDriverDb(fileName: string): Promise<DriverDb> {
  // A shared connection would be given its key twice and closed under its other user.
  const db = await openDatabaseAsync(fileName, { useNewConnection: true });
  const order = new Turns();
  // Finalizing reports a statement's last failure once more, long after its caller was told.
  const finalize = (statement: SQLiteStatement) => statement.finalizeAsync().catch(() => undefined);
  const kept = new KeptStatements<SQLiteStatement>(finalize);

  /** Runs on the kept statement of this text; only one run at a time may own its cursor. */
  function run<Result>(sql: string, work: (statement: SQLiteStatement) => Promise<Result>): Promise<Result> {
    return order.run(async () => {
      const known = kept.get(sql);
      if (known) return work(known);
      const statement = await db.prepareAsync(sql);
      if (isWorthKeeping(sql)) {
        await kept.keep(sql, statement);
        return work(statement);
      }
      try {
        return await work(statement);
      } finally {
        await finalize(statement);
      }
    });
  }

  async function exec(sql: string, params: readonly SqlValue[] = []): Promise<void> {
    await run(sql, async (statement) => {
      await statement.executeAsync([...params]);
    });
  }

  // Another connection to the same file may hold it for the length of one transaction.
  await exec("PRAGMA busy_timeout = 15000");
  return {
    exec,
    queryFirst: <Row>(sql: string, params: readonly SqlValue[] = []) =>
      run(sql, async (statement) => {
        const result = await statement.executeAsync<Row>([...params]);
        const row = await result.getFirstAsync();
        // An unfinished cursor would keep the file locked for other connections.
        await result.resetAsync();
        return row;
      }),
    queryAll: <Row>(sql: string, params: readonly SqlValue[] = []) =>
      run(sql, async (statement) => (await statement.executeAsync<Row>([...params])).getAllAsync()),
    transaction: (work) => runTransaction(exec, work),
    close: () =>
      order.run(async () => {
        await kept.giveUpAll();
        await db.closeAsync();
      }),
  };
}

/** Deletes a closed database file together with its side files. */
export function deleteDriverDb(fileName: string): Promise<void> {
  return deleteDatabaseAsync(fileName);
}

/** Whether another running copy of the application has the file open. A phone runs only one. */
export async function isOpenElsewhere(_fileName: string): Promise<boolean> {
  return false;
}

/** The names of the files in the database folder. */
export async function listDriverDbFiles(): Promise<string[]> {
  const folder = new Directory(Paths.document, "SQLite");
  return folder.exists ? folder.list().map((entry) => entry.name) : [];
}
