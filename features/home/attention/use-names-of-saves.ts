import { textOf } from "@/api/fields-of";
import { withScopeReader } from "@/data/local/readers";
import type { Scope } from "@/data/local/scopes/scope-store";
import type { PullStore } from "@/data/local/staff-db";
import { localOptimisticId } from "@/data/outbox/local-rows";
import type { OutboxItem } from "@/data/outbox/outbox-item";
import { useAsync } from "@/ui/loading/use-async";
import { useOutdated } from "@/ui/loading/use-outdated";

/** Names and numbers, as this phone's copy has them, of the members whom the saves are about. A save itself names only a new member who was discarded. */
export function useMemberNames({ accountId, businessId }: Scope, saves: readonly OutboxItem[]): (save: OutboxItem) => string | null {
  const ids = [...new Set(saves.map(memberIdOf).filter((id) => id !== null))];
  const read = () => withScopeReader(accountId, businessId, (store) => readMemberNames(store, ids));
  const names = useAsync(async () => (ids.length > 0 ? await read() : null), [ids.join()]);
  useOutdated(async () => names.reload());
  return (save) => textOf(save.payload.memberDisplayName) || (names.status === "ready" && names.data?.get(memberIdOf(save) ?? "")) || null;
}

export async function readMemberNames(store: PullStore, ids: readonly string[]): Promise<Map<string, string>> {
  const rows = await store.queryAll<{ id: string; display_name: string; member_number: string }>(
    `SELECT id, display_name, member_number FROM members WHERE id IN (${ids.map(() => "?").join(", ")})`,
    ids,
  );
  return new Map(rows.map((row) => [row.id, [row.display_name, row.member_number].filter(Boolean).join(" · ")]));
}

function memberIdOf({ id, kind, payload }: OutboxItem): string | null {
  if (kind === "addMember") return localOptimisticId(id);
  return typeof payload.memberId === "string" ? payload.memberId : null;
}
