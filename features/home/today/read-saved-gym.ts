import { readLocalSingleton, readSnapshotStatus, withScopeReader } from "@/data/local/readers";
import { readSessionBoundLastScope } from "@/data/local/scopes/scope-decisions";
import type { Scope } from "@/data/local/scopes/scope-store";

export type SavedGym = Scope & { name: string };

/** The gym that this phone worked in last, when it belongs to the remembered account and its copy holds a snapshot. */
export async function readSavedGym(): Promise<SavedGym | null> {
  const scope = await readSessionBoundLastScope();
  if (!scope) return null;
  const facts = await withScopeReader(scope.accountId, scope.businessId, async (store) => {
    const [profile, snapshot] = await Promise.all([readLocalSingleton<{ name?: unknown }>(store, "business_profile", "profile"), readSnapshotStatus(store)]);
    return { name: profile?.name, hasSnapshot: snapshot.hasSnapshot };
  });
  if (!facts?.hasSnapshot) return null;
  return { ...scope, name: typeof facts.name === "string" && facts.name ? facts.name : "Gym" };
}
