import { withScopeReader } from "@/data/local/readers";
import type { Scope } from "@/data/local/scope-store";
import { localOptimisticId, type OutboxItem } from "@/data/outbox/outbox-item";
import { useAsync } from "@/ui/use-async";

/** Names and numbers, as this phone's copy has them, of the members whom the saves are about. A save itself holds only an id. */
export function useMemberNames({ accountId, businessId }: Scope, saves: readonly OutboxItem[]): (save: OutboxItem) => string | null {
  const ids = [...new Set(saves.map(memberIdOf).filter((id) => id !== null))];
  const read = () =>
    withScopeReader(accountId, businessId, (store) =>
      store.queryAll(`SELECT id, display_name, member_number FROM members WHERE id IN (${ids.map(() => "?").join(", ")})`, ids),
    );
  const rows = useAsync(async () => (ids.length > 0 ? await read() : null), [ids.join()]);
  const known = rows.status === "ready" ? rows.data : null;
  return (save) => {
    const row = known?.find(({ id }) => id === memberIdOf(save));
    return row ? [row.display_name, row.member_number].filter(Boolean).join(" · ") : null;
  };
}

function memberIdOf({ id, kind, payload }: OutboxItem): string | null {
  if (kind === "addMember") return localOptimisticId(id);
  return typeof payload.memberId === "string" ? payload.memberId : null;
}
