import type { InferOutput } from "valibot";
import type { memberReferralOutput } from "@/contracts/members/members";
import { recordKind } from "@/server/store/record-kind";

/** Who brought a member to the gym (the id is that of the member). */
export type MemberReferral = Omit<InferOutput<typeof memberReferralOutput>, "memberId" | "referrerMemberName" | "referralCreditMinor"> & { id: string };

export const memberReferrals = recordKind<MemberReferral>("memberReferrals");
