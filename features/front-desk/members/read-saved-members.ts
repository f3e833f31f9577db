import { listLocalMembers, searchLocalMembers } from "@/data/local/read-members";
import type { LocalMember } from "@/data/local/readers";
import type { PullStore } from "@/data/local/staff-db";
import { choiceOf, type MemberFilter } from "./member-segments";

export const LOCAL_MEMBER_PAGE_SIZE = 100;

/** What has been read of the saved copy, in the order of member numbers. */
export type SavedMembers = { members: LocalMember[]; complete: boolean };

export const NOTHING_READ: SavedMembers = { members: [], complete: false };

export async function readFurtherMembers(
  store: PullStore,
  filter: MemberFilter,
  { members }: SavedMembers,
  limit = LOCAL_MEMBER_PAGE_SIZE,
): Promise<SavedMembers> {
  const page = await listLocalMembers(store, { ...choiceOf(filter), after: members.at(-1), limit });
  // Who has got a later number meanwhile comes once more.
  const known = new Set(members.map(({ id }) => id));
  return { members: [...members, ...page.filter(({ id }) => !known.has(id))], complete: page.length < limit };
}

export async function searchSavedMembers(store: PullStore, query: string, filter: MemberFilter): Promise<SavedMembers> {
  return { members: await searchLocalMembers(store, query, choiceOf(filter)), complete: true };
}
