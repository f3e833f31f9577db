import { dbFileName, isKeyHexShape } from "@/data/local/scopes/scope-store";
import { deleteDriverDb, openDriverDb } from "@/platform/database/database";
import type { DriverDb } from "@/platform/database/database-types";
import { withDeviceLock } from "@/platform/storage/device-lock";
import { MIGRATIONS } from "./schema";

/** The open, migrated database of one scope. Reach it through the scope's turn in `engine-db`. */
export type StaffDb = DriverDb;

/** What the page apply, the outbox and the local reads may do with an open scope database. */
export type PullStore = Pick<StaffDb, "exec" | "queryFirst" | "queryAll" | "transaction"> & { queryRow: StaffDb["queryFirst"] };

/** A failure that no retry can mend. */
export class NonRetryableSyncError extends Error {
  readonly nonRetryable = true;
}

export function isNonRetryableError(error: unknown): boolean {
  return (error as { nonRetryable?: unknown } | null | undefined)?.nonRetryable === true;
}

/** The answer to a wrong key or a damaged file; with only some pages damaged it comes when one of them is read. */
export function isNotADatabaseError(error: unknown): boolean {
  if (typeof error !== "object" || error === null) return false;
  const message = String((error as { message?: unknown }).message ?? "");
  return /file is not a database|SQLITE_NOTADB|disk image is malformed|malformed database schema|SQLITE_CORRUPT/.test(message);
}

/** Reads every page; fails as whoever meets a damaged one does. */
export async function checkDatabase(db: StaffDb): Promise<void> {
  const found = await db.queryFirst("PRAGMA integrity_check(1)");
  if (found?.integrity_check !== "ok") throw new Error(`The database disk image is malformed: ${found?.integrity_check}`);
}

/** The sync engine resets a scope on the words "unexpected shape" and "file is not a database": keep them. */
export async function openStaffDb(accountId: string, businessId: string, { keyHex }: { keyHex: string }): Promise<StaffDb> {
  if (!isKeyHexShape(keyHex)) throw new NonRetryableSyncError("Offline database key has an unexpected shape.");
  const fileName = dbFileName(accountId, businessId);
  // Two tabs that begin a new file together would each begin it with a salt of their own, and one could not read it.
  return withDeviceLock(`opens ${fileName}`, () => openFile(fileName, keyHex));
}

/** 64 MB of decrypted pages: repeated searches of a large gym then read no page twice. */
const PAGE_CACHE = "PRAGMA cache_size=-65536";
/** No page is written before its transaction ends: a browser that is closed in the middle of one could not undo it. */
const NO_EARLY_WRITES = "PRAGMA cache_spill=OFF";

async function openFile(fileName: string, keyHex: string): Promise<StaffDb> {
  const db = await openDriverDb(fileName);
  try {
    await db.exec(`PRAGMA key = "x'${keyHex}'"`);
    if (!(await hasCipher(db))) throw new NonRetryableSyncError("Offline database needs the encrypted SQLCipher build.");
    // The first read is what proves the key.
    await db.queryFirst("SELECT count(*) FROM sqlite_master");
    await db.exec(PAGE_CACHE);
    await db.exec(NO_EARLY_WRITES);
    await migrate(db);
    return db;
  } catch (error) {
    await db.close().catch(() => undefined);
    // Without the cipher the file would hold a gym in the clear. Any other failure leaves it alone.
    if (isNonRetryableError(error)) await deleteDriverDb(fileName).catch(() => undefined);
    throw error;
  }
}

export function asPullStore(db: StaffDb): PullStore {
  return {
    exec: (sql, params) => db.exec(sql, params),
    queryFirst: (sql, params) => db.queryFirst(sql, params),
    queryRow: (sql, params) => db.queryFirst(sql, params),
    queryAll: (sql, params) => db.queryAll(sql, params),
    transaction: (work) => db.transaction(async () => work()),
  };
}

/** The file must be closed. */
export function deleteStaffDbFile(accountId: string, businessId: string): Promise<void> {
  return deleteDriverDb(dbFileName(accountId, businessId));
}

async function hasCipher(db: DriverDb): Promise<boolean> {
  const row = await db.queryFirst("PRAGMA cipher_version").catch(() => null);
  return typeof row?.cipher_version === "string" && row.cipher_version !== "";
}

async function migrate(db: DriverDb): Promise<void> {
  const current = await readSchemaVersion(db);
  for (const [index, statements] of MIGRATIONS.entries()) {
    const version = index + 1;
    if (version <= current) continue;
    await db.transaction(async () => {
      for (const statement of statements) await db.exec(statement);
      await db.exec("INSERT INTO schema_version (version) VALUES (?)", [version]);
    });
  }
}

async function readSchemaVersion(db: DriverDb): Promise<number> {
  const row = await db.queryFirst("SELECT MAX(version) AS version FROM schema_version").catch(() => null);
  return typeof row?.version === "number" ? row.version : 0;
}
