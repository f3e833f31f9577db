import { useState } from "react";
import { type ApiOutcome, readApiOutcome } from "@/api/api-outcome";
import { gymApi } from "@/api/gym-api";
import type { ApiClient } from "@/api/staff-api";
import { useSave } from "@/data/saves/use-save";
import { useAsync } from "@/ui/loading/use-async";
import { buildSetReferralInput, mapReferralFailure, type ReferralPick } from "./referral-rules";

/** Who brought the member, and the way to change it. */
export function useMemberReferral(businessId: string, memberId: string) {
  const load = useAsync(() => loadReferral(businessId, memberId), [businessId, memberId]);
  const { busy, save } = useSave();
  const [error, setError] = useState("");
  const change = (next: ReferralPick | null, onChanged: () => void) =>
    save(async () => {
      setError("");
      try {
        await gymApi(businessId).members.setReferral(buildSetReferralInput(memberId, next));
      } catch (failure) {
        return setError(mapReferralFailure(failure).message);
      }
      onChanged();
      load.reload();
    });
  return { load, busy, error, change, forgetError: () => setError("") };
}

type Members = ApiClient["members"];
type LoadedReferral = { referral: Awaited<ReturnType<Members["referral"]>>["referral"]; referrerNumber: string | null };

function loadReferral(businessId: string, memberId: string): Promise<ApiOutcome<LoadedReferral>> {
  return readApiOutcome(async () => {
    const { members } = gymApi(businessId);
    const { referral } = await members.referral({ memberId });
    const referrerId = referral?.referrerMemberId;
    // The name is enough where the number cannot be read.
    const referrer = referrerId ? await members.get({ memberId: referrerId }).catch(() => null) : null;
    return { referral, referrerNumber: referrer?.memberNumber ?? null };
  });
}
