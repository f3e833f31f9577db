import { readFailure } from "@/api/read-failure";

export type PhotoOwner = { businessId: string; memberId: string };

/** A short-lived address of a member's photo. */
export type MemberPhotoUrl = { url: string; expires: number };

export type MemberPhotoSource = { kind: "photo"; url: string } | { kind: "initials" };

/** One or two capitals, or "?" for a name without a word. */
export function memberInitials(name: string): string {
  const letters = name
    .trim()
    .split(/\s+/)
    .flatMap((word) => /^\p{L}/u.exec(word)?.[0] ?? []);
  const [first] = letters;
  if (!first) return "?";
  return (letters.length > 1 ? `${first}${letters.at(-1)}` : first).toLocaleUpperCase("en-IN");
}

export function isFreshPhotoUrl(expiresSeconds: number, nowMs: number): boolean {
  return Number.isFinite(expiresSeconds) && expiresSeconds * 1000 > nowMs;
}

/** No photo, or no right to see it: the initials are the answer. */
export function isDefinitiveNoPhoto(failure: unknown): boolean {
  const { kind } = readFailure(failure);
  return kind === "forbidden" || kind === "not-found";
}
