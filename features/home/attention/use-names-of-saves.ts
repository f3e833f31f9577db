/*
 * Finds the names that refused saves are shown with. The member ids of the saves are collected,
 * one query reads those members and the branches into a single map, and two lookups answer from it
 * for a given save.
 */
import { textOf } from "@/api/fields-of";
import { withScopeReader } from "@/data/local/readers";
import type { Scope } from "@/data/local/scopes/scope-store";
import type { PullStore } from "@/data/local/staff-db";
import { localOptimisticId } from "@/data/outbox/local-rows";
import type { OutboxItem } from "@/data/outbox/outbox-item";
import { useAsync } from "@/ui/loading/use-async";
import { useOutdated } from "@/ui/loading/use-outdated";

type NamesOfSaves = Record<"memberNameOf" | "branchNameOf", (save: OutboxItem) => string | null>;

/** As this phone's copy has them, those of members with their numbers. A save itself names only a new member who was discarded. */
export function useNamesOfSaves({ accountId, businessId }: Scope, saves: readonly OutboxItem[]): NamesOfSaves {
  const ids = [...new Set(saves.map(memberIdOf).filter((id) => id !== null))];
  const read = () => withScopeReader(accountId, businessId, (store) => readNames(store, ids));
  // Joined to a string, since the array is new on each render and would never compare equal.
  const names = useAsync(async () => (ids.length > 0 ? await read() : null), [ids.join()]);
  useOutdated(async () => names.reload());
  // Null until the read is done, and for an id that the map lacks.
  const nameOf = (id: string | null) => (names.status === "ready" && names.data?.get(id ?? "")) || null;
  return {
    memberNameOf: (save) => textOf(save.payload.memberDisplayName) || nameOf(memberIdOf(save)),
    // The first of the three fields that is set decides.
    branchNameOf: ({ payload }) => nameOf(textOf(payload.branchId ?? payload.receivingBranchId ?? payload.homeBranchId)),
  };
}

/** Of these members, and of every branch. */
export async function readNames(store: PullStore, ids: readonly string[]): Promise<Map<string, string>> {
  // Branches carry an empty number, which the filter drops: "Marine Drive" stands alone, while a
  // member becomes "Asha · 0041".
  const rows = await store.queryAll<{ id: string; display_name: string; member_number: string }>(
    `SELECT id, display_name, member_number FROM members WHERE id IN (${ids.map(() => "?").join(", ")}) UNION ALL SELECT id, name, '' FROM branches`,
    ids,
  );
  return new Map(rows.map((row) => [row.id, [row.display_name, row.member_number].filter(Boolean).join(" · ")]));
}

/**
 * A new member's save is matched by the local id derived from its own id.
 */
function memberIdOf({ id, kind, payload }: OutboxItem): string | null {
  if (kind === "addMember") return localOptimisticId(id);
  return typeof payload.memberId === "string" ? payload.memberId : null;
}
