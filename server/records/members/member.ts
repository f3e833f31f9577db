import type { MemberStatus } from "@/contracts/members/member-lists";
import { recordKind } from "@/server/store/record-kind";

export type Member = {
  id: string;
  memberNumber: string;
  displayName: string;
  phone: string | null;
  email: string | null;
  homeBranchId: string | null;
  status: MemberStatus;
  createdAt: string;
  updatedAt: string;
  /** The times in which the member was archived, the oldest first; a member who was never archived has none. */
  archivings: readonly { archivedAt: string; restoredAt: string | null }[];
};

export const members = recordKind<Member>("members", { indexes: ["memberNumber", "homeBranchId"], feeds: { member: "id" } });

/** A member who was made after the tap that checked them in counts as active at that tap. */
export function wasArchivedAt({ archivings }: Member, instant: string): boolean {
  return archivings.some(({ archivedAt, restoredAt }) => archivedAt <= instant && (restoredAt === null || instant < restoredAt));
}
