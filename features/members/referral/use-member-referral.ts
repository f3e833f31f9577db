/*
 * Sends a changed or cleared referrer to the server and keeps track of how that ended. `known`
 * serves as the facts of the save: when the answer is lost, a record read later can still show
 * that the change is there, and the success callback runs then.
 */
import { use } from "react";
import { gymApi } from "@/api/gym-api";
import { sendUnkeyed } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import { OpenRecord } from "@/features/members/record/open-record";
import type { MemberReferral } from "./read-referral";
import { buildSetReferralInput, mapReferralFailure, type ReferralPick } from "./referral-rules";

type ReferralFacts = { businessId: string; memberId: string; known: MemberReferral | null };

/**
 * Serves refused and unclear outcomes alike, so a lost connection gets the offline sentence.
 */
const failureCopy = (error: unknown) => mapReferralFailure(error).message;

/** Changes who brought the member. */
export function useMemberReferral({ businessId, memberId, known }: ReferralFacts) {
  const { memberName } = use(OpenRecord);
  const { busy, status, run, clear } = useToldSave({ title: "Referral", about: memberName, facts: known });
  const change = (next: ReferralPick | null, onChanged: () => void) =>
    run(
      () =>
        sendUnkeyed(async () => gymApi(businessId).members.setReferral(buildSetReferralInput(memberId, next)), {
          // Returns an empty text because the closed sheet and the updated rows already show the
          // result.
          saved: () => {
            onChanged();
            return "";
          },
          refused: failureCopy,
          unclear: failureCopy,
          // A referrer may also be a typed name, without an id.
          isThere: ({ referral }: MemberReferral) => (next ? referral?.referrerMemberId === next.id : referral === null),
        }),
      { subject: next?.id ?? "none" },
    );
  return { busy, status, change, forgetStatus: clear };
}
