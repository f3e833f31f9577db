import { readDbKeyHex, type Scope } from "@/data/local/scopes/scope-store";
import { withEngineDb } from "./engine-db";
import { openStaffDb, type StaffDb } from "./staff-db";

class NoCopyError extends Error {}

/**
 * Works on a scope's database in its turn; gives null for a scope without a copy, and never makes a key or a file.
 * The key store is asked only while the database is closed: it can take longer than the work. It is asked in the same turn, so that
 * behind a wipe there is no copy, and nothing to fail.
 */
export async function withSavedDb<Result>(scope: Scope, work: (db: StaffDb) => Promise<Result>): Promise<Result | null> {
  const { accountId, businessId } = scope;
  const open = async () => {
    const keyHex = await readDbKeyHex(accountId, businessId);
    if (!keyHex) throw new NoCopyError();
    return openStaffDb(accountId, businessId, { keyHex });
  };
  try {
    return await withEngineDb(scope, open, work);
  } catch (error) {
    if (error instanceof NoCopyError) return null;
    throw error;
  }
}
