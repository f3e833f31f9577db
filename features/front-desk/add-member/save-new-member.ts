/*
 * Carries one new member from a checked input to an outcome that the form can act on. The live
 * call is tried through sendOrKeep, which falls back on the phone's outbox when the failure is no
 * clear refusal. A referral is a second call that needs the server's member id, so it follows a
 * live answer and is never queued here.
 */
import { gymApi } from "@/api/gym-api";
import { getStaffShift } from "@/api/session-epoch";
import type { Scope } from "@/data/local/scopes/scope-store";
import { keepAnswer } from "@/data/outbox/keep-answer";
import { buildAddMemberEnqueue } from "@/data/outbox/kinds/add-member";
import { localOptimisticId } from "@/data/outbox/local-rows";
import { keepOnPhone, sendOrKeep } from "@/data/saves/send-or-keep";
import { tellProblem } from "@/data/saves/use-save";
import { isOfflineSaveableCreate, type MemberCreateFailure, type MemberCreateInput, mapMemberCreateFailure, memberCreateFailureCopy } from "./create-rules";

type NewMember = { accountId: string; businessId: string; key: string; input: MemberCreateInput; referrerId: string | null };

/**
 * With mayBeSaved set, the form shows a failure although the server may already have the member.
 */
type SaveOutcome = { kind: "saved"; memberId: string } | (MemberCreateFailure & { mayBeSaved?: boolean });

/**
 * Adds a member live, or keeps them on this phone when the server gave no clear answer. Both go out under one key, so a
 * member whose answer was lost is not added twice.
 */
export async function saveNewMember({ accountId, businessId, key, input, referrerId }: NewMember): Promise<SaveOutcome> {
  const scope: Scope = { accountId, businessId };
  // Read before the first await, so that a later notice carries the shift in which the save began.
  const shift = getStaffShift();
  /** The member's screen opens meanwhile; the notice stays above it. */
  const tell = (title: string, message: string) => void tellProblem({ title, shift }, message);
  const outcome = await sendOrKeep({
    live: () => gymApi(businessId).members.create({ ...input, requestKey: key }),
    classify: (error) => (isOfflineSaveableCreate(error) ? null : mapMemberCreateFailure(error)),
    keep: () => keepOnPhone(scope, buildAddMemberEnqueue({ key, ...input })),
  });
  if (outcome.kind === "failed") return outcome.failure;
  if (outcome.kind === "unanswered") {
    // Neither the server nor the phone confirmed the member, so this is no success, yet the member
    // may exist.
    if (outcome.kept.kind !== "queued") return { kind: "form", message: memberCreateFailureCopy.notQueued, mayBeSaved: true };
    if (referrerId) tell("Member saved offline", REFERRAL_NOT_QUEUED);
    // The id is derived from the request key, as the server has given none yet.
    return { kind: "saved", memberId: localOptimisticId(key) };
  }
  // Not awaited: the outcome does not wait for the phone's copy to be written.
  void keepAnswer(scope, "members", outcome.answer);
  const memberId = outcome.answer.id;
  if (referrerId) {
    // A failed referral is told in a notice and the outcome stays "saved". The member exists by
    // now, and a failure would invite a second save.
    try {
      await gymApi(businessId).members.setReferral({ memberId, referrerMemberId: referrerId });
    } catch {
      tell("Member added", "The member was added, but the referral was not saved. Set it from the member record.");
    }
  }
  return { kind: "saved", memberId };
}

const REFERRAL_NOT_QUEUED = "The member will be sent when the connection returns, but the referral was not saved. Set it from the member record afterwards.";
