import { readFailure } from "@/api/read-failure";
import { staffRest } from "@/api/staff-api";
import { PRIVACY_VERSION, TERMS_VERSION } from "@/contracts/account/legal-versions";
import { readSessionAccount } from "@/data/local/scopes/session-account";
import { secureStorage } from "@/platform/storage/secure-storage";
import { askForAccount } from "./read-account";

export type LegalAcceptanceFailureKind = "network" | "unauthorized" | "server";
type LegalAcceptanceFailure = { kind: LegalAcceptanceFailureKind };
type LegalAcceptanceResult = { ok: true } | { ok: false; failure: LegalAcceptanceFailure };

/** A new version of either document asks every account anew. */
export function legalAcceptanceStorageKey(accountId: string): string {
  return `tovrek-legal-accepted-v1-${accountId}-${TERMS_VERSION}-${PRIVACY_VERSION}`;
}

export async function readLegalAccepted(accountId: string | null | undefined): Promise<boolean> {
  if (!accountId) return false;
  return (await secureStorage.getItem(legalAcceptanceStorageKey(accountId)).catch(() => null)) === "accepted";
}

/** Only after the server has recorded it. Never fails. */
export async function rememberLegalAccepted(accountId: unknown): Promise<void> {
  if (typeof accountId !== "string" || !accountId) return;
  await secureStorage.setItem(legalAcceptanceStorageKey(accountId), "accepted").catch(() => undefined);
}

/** For the account of the current sign-in, whichever way it can be told. Never fails. */
export async function rememberLegalAcceptedForSession(): Promise<void> {
  const accountId = (await readSessionAccount()) ?? (await askForAccount().catch(() => null))?.account.id;
  await rememberLegalAccepted(accountId);
}

/** Records the acceptance of the signed-in account. */
export function recordAccountLegalAcceptance(): Promise<LegalAcceptanceResult> {
  return sendLegalAcceptance({});
}

/** With a `businessId` it is recorded for the owner of that gym too. */
export async function sendLegalAcceptance(body: { businessId?: string }): Promise<LegalAcceptanceResult> {
  try {
    const answer = await staffRest("/api/v1/legal-acceptance", {
      method: "POST",
      headers: { "content-type": "application/json" },
      body: JSON.stringify(body),
    });
    return answer.ok ? { ok: true } : { ok: false, failure: classifyLegalAcceptanceFailure(answer) };
  } catch (error) {
    return { ok: false, failure: classifyLegalAcceptanceFailure(error) };
  }
}

export function classifyLegalAcceptanceFailure(failure: unknown): LegalAcceptanceFailure {
  const { kind } = readFailure(failure);
  if (kind === "no-answer") return { kind: "network" };
  return { kind: kind === "unauthorized" ? "unauthorized" : "server" };
}
