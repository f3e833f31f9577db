import { withScopeReader } from "@/data/local/readers";
import type { Scope } from "@/data/local/scopes/scope-store";
import type { PullStore } from "@/data/local/staff-db";
import { isLocalOptimisticId, LOCAL_ID_PREFIX, localOptimisticId, outboxIdOf } from "@/data/outbox/local-rows";
import type { OutboxItem } from "@/data/outbox/outbox-item";
import { useAsync } from "@/ui/loading/use-async";

/** Names and numbers, as this phone's copy has them, of the members whom the saves are about. A save itself holds only an id. */
export function useMemberNames({ accountId, businessId }: Scope, saves: readonly OutboxItem[]): (save: OutboxItem) => string | null {
  const ids = [...new Set(saves.map(memberIdOf).filter((id) => id !== null))];
  const read = () => withScopeReader(accountId, businessId, (store) => readMemberNames(store, ids));
  const names = useAsync(async () => (ids.length > 0 ? await read() : null), [ids.join()]);
  return (save) => (names.status === "ready" && names.data?.get(memberIdOf(save) ?? "")) || null;
}

/** A member who was added on this phone may have been sent since, and then stands in the copy under the server's id. */
export async function readMemberNames(store: PullStore, ids: readonly string[]): Promise<Map<string, string>> {
  const added = ids.filter(isLocalOptimisticId).map(outboxIdOf);
  const rows = await store.queryAll<{ id: string; display_name: string; member_number: string }>(
    `SELECT id, display_name, member_number FROM members WHERE id IN (${marksFor(ids)})
     UNION ALL
     SELECT '${LOCAL_ID_PREFIX}' || outbox.id, display_name, member_number FROM outbox JOIN members ON members.id = server_ref WHERE outbox.id IN (${marksFor(added)})`,
    [...ids, ...added],
  );
  return new Map(rows.map((row) => [row.id, [row.display_name, row.member_number].filter(Boolean).join(" · ")]));
}

const marksFor = (values: readonly string[]) => values.map(() => "?").join(", ");

function memberIdOf({ id, kind, payload }: OutboxItem): string | null {
  if (kind === "addMember") return localOptimisticId(id);
  return typeof payload.memberId === "string" ? payload.memberId : null;
}
