import { gymApi } from "@/api/gym-api";
import type { ApiClient } from "@/api/staff-api";

/** Who brought a member, if that is recorded. The name is enough where the referrer's number cannot be read. */
export type MemberReferral = { referral: Awaited<ReturnType<ApiClient["members"]["referral"]>>["referral"]; referrerNumber: string | null };

export async function readReferral(businessId: string, memberId: string): Promise<MemberReferral> {
  const { members } = gymApi(businessId);
  const { referral } = await members.referral({ memberId });
  const referrerId = referral?.referrerMemberId;
  const referrer = referrerId ? await members.get({ memberId: referrerId }).catch(() => null) : null;
  return { referral, referrerNumber: referrer?.memberNumber ?? null };
}
