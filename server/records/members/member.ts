import type { InferOutput } from "valibot";
import type { memberOutput } from "@/contracts/members/members";
import { recordKind } from "@/server/store/record-kind";

export type Member = InferOutput<typeof memberOutput> & {
  /** The times in which the member was archived, the oldest first; a member who was never archived has none. */
  archivings: readonly { archivedAt: string; restoredAt: string | null }[];
  /** The home branches before the present one, the oldest first; a member who never moved has none. */
  earlierHomes?: readonly { branchId: string | null; until: string }[];
};

export const members = recordKind<Member>("members", { indexes: ["memberNumber", "homeBranchId"], feeds: { member: "id" } });

/** A member who was made after the tap that checked them in counts as active at that tap. */
export function wasArchivedAt({ archivings }: Member, instant: string): boolean {
  return archivings.some(({ archivedAt, restoredAt }) => archivedAt <= instant && (restoredAt === null || instant < restoredAt));
}

/** The home branch that the member had at that instant. */
export function homeBranchAt({ earlierHomes = [], homeBranchId }: Member, instant: string): string | null {
  const earlier = earlierHomes.find(({ until }) => instant < until);
  return earlier ? earlier.branchId : homeBranchId;
}
