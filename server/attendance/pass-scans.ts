/*
 * Turns the token of a shown pass into a visit, and finds the result again for a phone that lost
 * the answer. scanPass looks the pass up by the token's hash, leaves the visit to recordNow and
 * stores a scan under the request key, by which resolveScan finds it. Both answer through
 * outcomeOf, which reads the visit and member afresh; only alreadyCheckedInToday is kept as it was
 * at the scan.
 */
import type { InferOutput } from "valibot";
import type { scanPassInput, scanPassOutput } from "@/contracts/attendance/attendance-visits";
import type { GymCall } from "@/server/calls/call";
import type { KeyRule } from "@/server/calls/request-keys";
import { admissionOf } from "@/server/records/attendance/admission";
import { memberPasses, tokenHash } from "@/server/records/attendance/member-pass";
import { type PassScan, passScans, type Visit, visits } from "@/server/records/attendance/visits";
import { members } from "@/server/records/members/member";
import { businessDateAt } from "@/server/store/business-dates";
import { refuse } from "@/server/store/refusal";
import { entitlementAt } from "./access-grants";
import { visitAnswer } from "./visit-answers";
import { recordNow } from "./visit-recording";

type Scan = InferOutput<typeof scanPassInput>;
type ScanAnswer = InferOutput<typeof scanPassOutput>;

/** Callers look for "idempotency key" in the reason, here and where passes are issued. */
export const PASS_KEY_REUSED = "idempotency key already used for a different request";

export const scanKey = {
  field: "requestKey",
  reused: PASS_KEY_REUSED,
  // Two requests under one key count as the same when pass and branch agree; the other fields are
  // left out. The token goes in as its hash, not in the clear.
  sameWrite: ({ token, branchId }) => ["scan", tokenHash(token), branchId],
} satisfies KeyRule<Scan, ScanAnswer, GymCall>;

/** Records the visit of whoever shows this pass. */
export function scanPass(call: GymCall, { token, ...checkIn }: Scan): ScanAnswer {
  const { records } = call;
  // A revoked pass is not matched, so it gets the same 404 as an unknown token.
  const [pass] = records.where(memberPasses, { tokenHash: tokenHash(token), status: "active" });
  if (!pass) refuse(404, "member pass not found");
  // 409 is the status for an archived member, where the plain record call passes 400.
  const visit = recordNow(call, { ...checkIn, memberId: pass.memberId }, 409);
  const scan = records.put(passScans, {
    id: checkIn.requestKey,
    tokenHash: pass.tokenHash,
    branchId: visit.branchId,
    visitId: visit.id,
    alreadyCheckedInToday: hasEarlierVisitThatDay(call, visit),
  });
  return { ...outcomeOf(call, scan), replayed: false };
}

/** Tells what became of a scan whose answer was lost; never records one. */
export function resolveScan(call: GymCall, { token, branchId, requestKey }: Scan) {
  const scan = call.records.get(passScans, requestKey);
  if (!scan) return { status: "not_found" as const };
  // The key alone is not enough to read an outcome: pass and branch must be those of the stored
  // scan.
  if (scan.tokenHash !== tokenHash(token) || scan.branchId !== branchId) refuse(409, PASS_KEY_REUSED);
  return { status: "found" as const, ...outcomeOf(call, scan) };
}

function outcomeOf(call: GymCall, { visitId, alreadyCheckedInToday }: PassScan) {
  const { records, gym } = call;
  // The entitlement below is worked out at the time of asking, so a resolved scan may show another
  // one than the first answer did.
  const visit = records.need(visits, visitId, "visit not found");
  const member = records.need(members, visit.memberId, "member not found");
  return {
    entitlement: entitlementAt(call, visit.memberId, visit.branchId),
    visit: visitAnswer(visit),
    member: { id: member.id, displayName: member.displayName, memberNumber: member.memberNumber },
    basis: { code: visit.admissionBasis, accessExpiresAt: admissionOf(records, { ...visit, timezone: gym.timezone }).accessExpiresAt },
    alreadyCheckedInToday,
  };
}

/**
 * Runs after the visit is stored, hence the comparison by id. Someone scanned at 08:00 and again
 * at 18:00 gets true the second time, unless the first visit was invalidated or was at another
 * branch.
 */
function hasEarlierVisitThatDay({ records, gym, today }: GymCall, { id, memberId, branchId }: Visit): boolean {
  return records
    .where(visits, { memberId, branchId, invalid: false })
    .some((visit) => visit.id !== id && businessDateAt(visit.arrivedAt, gym.timezone) === today);
}
