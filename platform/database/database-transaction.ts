import type { DriverDb } from "./database-types";

/** Sends the three statements itself: the phones' own transactions either open a second connection or give no result. */
export async function runTransaction<Result>(exec: DriverDb["exec"], work: () => Promise<Result>): Promise<Result> {
  await exec("BEGIN");
  try {
    const result = await work();
    await exec("COMMIT");
    return result;
  } catch (failure) {
    // SQLite may have rolled back already, and then refuses; the first failure is the one that counts.
    await exec("ROLLBACK").catch(() => undefined);
    throw failure;
  }
}
