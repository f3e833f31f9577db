/// <reference types="@journeyapps/wa-sqlite" />
import { Factory, SQLITE_BUSY, SQLITE_DONE, SQLITE_ROW, SQLiteError } from "@journeyapps/wa-sqlite";
import { runTransaction } from "./database-transaction";
import type { DriverDb, SqlRow, SqlValue } from "./database-types";
import { isWorthKeeping, KeptStatements } from "./kept-statements";
import { Turns } from "./turns";

/** Another connection to the same file may hold it for the length of one transaction. */
const BUSY_PAUSE_MS = 20;
const BUSY_LIMIT_MS = 15_000;

/** Statements that are answered at once follow one another without a pause: after so long a tap comes first. */
const LONGEST_RUN_MS = 12;

/** The encryption leaves temporary files out: a sorted list of members would lie open in them, and stay there after a reload. */
const NO_TEMPORARY_FILES = "PRAGMA temp_store=MEMORY";

type EngineOptions = {
  /** Whether the build can wait for storage in the middle of a statement. */
  waitsForStorage: boolean;
  /** What tests change. */
  trial?: { reportsCipher: boolean; beforeStatement: (sql: string) => void };
};

/** Takes one row; false ends the reading. */
type TakeRow = (statement: number) => boolean;

// biome-ignore lint/suspicious/noExplicitAny: the compiled module carries no types
type EngineModule = any;

/**
 * SQLite with encryption, compiled for browsers and Node; its files are in the format of the phones' SQLCipher.
 * The compiled module can wait for storage in one place only, so all its connections share one queue.
 */
export function startWasmEngine(
  module: EngineModule,
  files: SQLiteVFS & { name: string },
  { waitsForStorage, trial }: EngineOptions,
): (fileName: string) => Promise<DriverDb> {
  const sqlite = Factory(module);
  const engine = new Turns();
  let pausedAt = 0;
  sqlite.vfs_register(files, false);
  if (module.ccall("sqlite3mc_vfs_create", "number", ["string", "number"], [files.name, 1]) !== 0) throw new Error("The encrypted file system did not start");

  /** Gives a number when the module answered at once, which spares the thousands of statements of a page their waiting. */
  const call: (name: "sqlite3_step" | "sqlite3_reset", statement: number) => number | Promise<number> = waitsForStorage
    ? (name, statement) => module.ccall(name, "number", ["number"], [statement])
    : (name, statement) => module[`_${name}`](statement);

  return async (fileName) => {
    const connection = await engine.run(async () => {
      const opened = await sqlite.open_v2(fileName, undefined, `multipleciphers-${files.name}`);
      await sqlite.exec(opened, NO_TEMPORARY_FILES);
      return opened;
    });
    const order = new Turns();
    const kept = new KeptStatements<number>(sqlite.finalize);
    let closed = false;

    async function prepare(sql: string): Promise<number> {
      for await (const statement of sqlite.statements(connection, sql, { unscoped: true })) return statement;
      throw new Error("There is no statement in the text");
    }

    /** Binds, steps until `takeRow` has enough and resets, so that no lock outlives the call. */
    async function step(statement: number, params: readonly SqlValue[], takeRow?: TakeRow): Promise<void> {
      for (let index = 0; index < params.length; index++) sqlite.bind(statement, index + 1, params[index] as SQLiteCompatibleType);
      let code: number;
      do {
        const answer = call("sqlite3_step", statement);
        code = typeof answer === "number" ? answer : await answer;
      } while (code === SQLITE_ROW && (!takeRow || takeRow(statement)));
      const failure = code === SQLITE_ROW || code === SQLITE_DONE ? null : module.ccall("sqlite3_errmsg", "string", ["number"], [connection]);
      // A statement that ran to its end has let go of the file already, so its reset never waits.
      if (code === SQLITE_DONE) module._sqlite3_reset(statement);
      else await call("sqlite3_reset", statement);
      if (failure !== null) throw new SQLiteError(failure, code);
    }

    async function runOnce(sql: string, params: readonly SqlValue[], takeRow?: TakeRow): Promise<void> {
      const statement = await prepare(sql);
      const worthKeeping = isWorthKeeping(sql);
      if (worthKeeping) await kept.keep(sql, statement);
      try {
        await step(statement, params, takeRow);
      } finally {
        if (!worthKeeping) await sqlite.finalize(statement);
      }
    }

    async function run(sql: string, params: readonly SqlValue[] = [], takeRow?: TakeRow): Promise<void> {
      const turn = order.take();
      if (turn) await turn;
      try {
        if (waitsForStorage && performance.now() - pausedAt > LONGEST_RUN_MS) {
          await nextTask();
          pausedAt = performance.now();
        }
        if (closed) throw new Error("Access to closed resource");
        trial?.beforeStatement(sql);
        for (let waited = 0; ; waited += BUSY_PAUSE_MS) {
          const engineTurn = engine.take();
          if (engineTurn) await engineTurn;
          try {
            const statement = kept.get(sql);
            return await (statement === undefined ? runOnce(sql, params, takeRow) : step(statement, params, takeRow));
          } catch (failure) {
            if ((failure as { code?: unknown }).code !== SQLITE_BUSY || waited >= BUSY_LIMIT_MS) throw failure;
          } finally {
            engine.leave();
          }
          await new Promise((resolve) => setTimeout(resolve, BUSY_PAUSE_MS));
        }
      } finally {
        order.leave();
      }
    }

    async function query(sql: string, params: readonly SqlValue[], most: number): Promise<SqlRow[]> {
      if (/^PRAGMA cipher_version$/i.test(sql)) return trial?.reportsCipher === false ? [] : [{ cipher_version: "4" }];
      const rows: SqlRow[] = [];
      let names: string[] | null = null;
      await run(sql, params, (statement) => {
        names ??= sqlite.column_names(statement);
        const values = sqlite.row(statement) as SqlValue[];
        const row: SqlRow = {};
        for (let index = 0; index < names.length; index++) row[names[index]!] = values[index]!;
        return rows.push(row) < most;
      });
      return rows;
    }

    async function close(): Promise<void> {
      if (closed) throw new Error("Access to closed resource");
      closed = true;
      await kept.giveUpAll();
      await sqlite.close(connection);
    }

    await run("PRAGMA cipher='sqlcipher'");
    return {
      exec: run,
      queryFirst: async <Row>(sql: string, params: readonly SqlValue[] = []) => ((await query(sql, params, 1))[0] as Row | undefined) ?? null,
      queryAll: async <Row>(sql: string, params: readonly SqlValue[] = []) => (await query(sql, params, Number.POSITIVE_INFINITY)) as Row[],
      transaction: (work) => runTransaction(run, work),
      close: () => order.run(() => engine.run(close)),
    };
  };
}

function nextTask(): Promise<void> {
  const { port1, port2 } = new MessageChannel();
  return new Promise((resolve) => {
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(null);
  });
}
