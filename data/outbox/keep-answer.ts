import { fieldsOf, parseJson } from "@/api/fields-of";
import { isNewerVisit } from "@/data/local/newer-visit";
import { withSavedDb } from "@/data/local/saved-db";
import type { Scope } from "@/data/local/scopes/scope-store";
import { asPullStore, type PullStore } from "@/data/local/staff-db";
import { upsertInto, upsertStatement } from "@/data/local/sync/pulled-rows";

/** The tables in which the desk looks for what it has entered. */
export type AnsweredTable = "members" | "visits";

/**
 * What staff have saved stands on this phone as soon as the server has answered it: the next pull may be long in coming, and whoever missed
 * the record until then would enter it again. Never fails.
 */
export async function keepAnswer(scope: Scope, table: AnsweredTable, answer: unknown): Promise<void> {
  await withSavedDb(scope, (db) => storeAnswer(asPullStore(db), table, answer)).catch(() => undefined);
}

export async function storeAnswer(store: PullStore, table: AnsweredTable, answer: unknown): Promise<void> {
  const row = upsertInto(table, "")(answer);
  if (!row) return;
  const there = await store.queryFirst(`SELECT payload FROM ${table} WHERE id = ?`, [row.id]);
  // A pull may have brought a newer one already.
  const isNews = !there || isNewerVisit(fieldsOf(answer), fieldsOf(parseJson(String(there.payload))));
  if (isNews) await store.exec(upsertStatement(table, 1), row.values);
}
