import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { daysAgo } from "@/server/calls/sample-times";
import { SeededRandom } from "@/server/calls/seeded-random";
import { type MemberPassEvent, memberPassEvents, memberPasses, newToken, tokenHash } from "@/server/records/attendance/member-passes";
import { members } from "@/server/records/members/members";
import { staffName } from "@/server/records/team/staff-names";

const FORMER_HOLDERS = 20;
const HOLDERS = 12;

/** Some members carry a pass, one lost it, and earlier ones gave theirs back: more changes than one page lists. */
export function seedSamplePasses({ records, random, now, staff }: SampleGymSeed): void {
  const active = records.where(members, { status: "active" });
  const actor = { actorAssignmentId: staff.reception.id, actorDisplayName: staffName(records, staff.reception) };
  const append = (id: string, memberId: string, change: Pick<MemberPassEvent, "action" | "previousPassId">, days: number) =>
    records.put(memberPassEvents, { id, memberId, ...change, ...actor, createdAt: daysAgo(now, days) });
  const issue = (id: string, memberId: string, days: number, status: "active" | "revoked" = "active") => {
    append(id, memberId, { action: "issue", previousPassId: null }, days);
    return records.put(memberPasses, { id, memberId, tokenHash: tokenHash(newToken("tvkp1_")), status });
  };

  // Numbers of their own: what the other families make up after this stays as it is.
  const earlier = new SeededRandom(FORMER_HOLDERS);
  const former = active.filter(({ createdAt }) => createdAt < daysAgo(now, 100)).slice(-FORMER_HOLDERS);
  for (const [index, { id }] of former.entries()) {
    const pass = issue(earlier.id(), id, 100 - 2 * index, "revoked");
    append(earlier.id(), id, { action: "revoke", previousPassId: pass.id }, 99 - 2 * index);
  }

  const holders = active.filter(() => random.chance(0.3)).slice(0, HOLDERS);
  const passes = holders.map(({ id }, index) => issue(random.id(), id, 30 - 2 * index));
  const [lost] = passes;
  if (!lost) return;
  records.put(memberPasses, { ...lost, status: "revoked" });
  append(random.id(), lost.memberId, { action: "revoke", previousPassId: lost.id }, 3);
}
