import { filterByHomeBranch, type LocalMember, listLocalMembers, searchLocalMembers } from "@/data/local/readers";
import type { PullStore } from "@/data/local/staff-db";
import { isInSegment, type MemberSegment, memberSegments } from "./member-segments";

export const LOCAL_MEMBER_PAGE_SIZE = 100;

/** More than any phone shows at once. */
const SCREENFUL = 20;

export type MemberFilter = { segment: MemberSegment; branchId: string | null };

/** What has been read of the saved copy, in the order of member numbers. */
export type SavedMembers = {
  members: LocalMember[];
  /** Stored members looked at, whether they passed the filter or not: the next read starts there. */
  rowsRead: number;
  complete: boolean;
};

export const NOTHING_READ: SavedMembers = { members: [], rowsRead: 0, complete: false };

/** The copy pages by status alone, so it goes on page by page until `wanted` members more pass the filter or the copy ends. */
export async function readFurtherMembers(store: PullStore, filter: MemberFilter, soFar: SavedMembers, wanted = SCREENFUL): Promise<SavedMembers> {
  const members = [...soFar.members];
  const known = new Set(members.map(({ id }) => id));
  let { rowsRead } = soFar;
  for (;;) {
    const page = await listLocalMembers(store, { status: memberSegments[filter.segment].status, limit: LOCAL_MEMBER_PAGE_SIZE, offset: rowsRead });
    rowsRead += page.length;
    for (const member of filterMembers(page, filter)) {
      if (known.has(member.id)) continue;
      known.add(member.id);
      members.push(member);
    }
    const complete = page.length < LOCAL_MEMBER_PAGE_SIZE;
    if (complete || members.length >= soFar.members.length + wanted) return { members, rowsRead, complete };
  }
}

/** The filter comes after the search's own limit. */
export async function searchSavedMembers(store: PullStore, query: string, filter: MemberFilter): Promise<SavedMembers> {
  const found = await searchLocalMembers(store, query, memberSegments[filter.segment].status);
  return { members: filterMembers(found, filter), rowsRead: 0, complete: true };
}

function filterMembers(members: readonly LocalMember[], { segment, branchId }: MemberFilter): LocalMember[] {
  return filterByHomeBranch(
    members.filter((member) => isInSegment(member, segment)),
    branchId,
  );
}
