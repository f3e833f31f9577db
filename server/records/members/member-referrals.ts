import { recordKind } from "@/server/store/record-kind";

/** Who brought a member to the gym (the id is that of the member). */
export type MemberReferral = {
  id: string;
  /** The referrer when it is a member; never together with a typed name. */
  referrerMemberId: string | null;
  referrerName: string | null;
  groupLabel: string | null;
  note: string | null;
  createdAt: string;
};

export const memberReferrals = recordKind<MemberReferral>("memberReferrals");
