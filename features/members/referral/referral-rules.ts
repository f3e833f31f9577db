/*
 * The rules for referrals that need neither React nor the network themselves: who may change one,
 * which name is shown, what is sent, who can be a candidate and how a failure reads. The panel,
 * the search and the save hook share them. A failure passes from a raw error through `readFailure`
 * and `KINDS` to one of the fixed sentences.
 */
import { type FailureKind, readFailure } from "@/api/read-failure";

export type ReferralPick = { id: string; label: string };

type Candidate = { id: string; displayName: string; memberNumber: string };

export type ReferralFailure = { kind: keyof typeof memberReferralFailureCopy; message: string };

export const memberReferralFailureCopy = {
  offline: "Referral changes need a connection. Connect and try again.",
  unauthorized: "Your session has ended. Sign in again to continue.",
  forbidden: "Your current role cannot change referrals in this gym.",
  notFound: "That member was not found in your gym.",
  invalid: "Tovrek did not accept this referral. Choose another member.",
  server: "The referral could not be saved. Try again.",
} as const;

/**
 * A null or undefined role gets no right.
 */
export const canManageReferral = (role: string | null | undefined) => role === "owner" || role === "admin";

/**
 * Null means either no referral or one without a name, as with a group alone; the panel tells the
 * two apart by the referral itself.
 */
export function referralDisplayName(referral: { referrerMemberName: string | null; referrerName: string | null } | null): string | null {
  return referral ? (referral.referrerMemberName ?? referral.referrerName) : null;
}

export const referralPickLabel = ({ displayName, memberNumber }: Candidate) => `${displayName} · ${memberNumber}`;

/** No pick clears the referrer. */
export function buildSetReferralInput(memberId: string, pick: ReferralPick | null) {
  return { memberId, referrerMemberId: pick?.id ?? null };
}

/**
 * A null `memberId` equals no candidate, so nobody is ruled out.
 */
export const isSelfReferral = (memberId: string | null, candidateId: string) => memberId === candidateId;

export function filterReferralCandidates<Member extends { id: string }>(candidates: readonly Member[], excludeMemberId: string | null): Member[] {
  return candidates.filter(({ id }) => excludeMemberId === null || id !== excludeMemberId);
}

/**
 * Typed over every `FailureKind`, so a kind added there does not compile until it has a sentence
 * here. Several kinds share one: "conflict" and "too-many" both read as "server".
 */
const KINDS: Record<FailureKind, ReferralFailure["kind"]> = {
  "no-answer": "offline",
  unauthorized: "unauthorized",
  forbidden: "forbidden",
  "not-found": "notFound",
  invalid: "invalid",
  conflict: "server",
  "too-many": "server",
  server: "server",
};

export function mapReferralFailure(error: unknown): ReferralFailure {
  const kind = KINDS[readFailure(error).kind];
  return { kind, message: memberReferralFailureCopy[kind] };
}
