/*
 * Sends the two requests of the setup, the gym first and then the acceptance of its owner, which
 * needs the id that the first one returned. Failed creations come back as a kind and not as an
 * exception, so the caller can choose a message or a route.
 */
import { type FailureKind, readFailure } from "@/api/read-failure";
import { staffApi } from "@/api/staff-api";
import { rememberLegalAcceptedForSession, sendLegalAcceptance } from "@/auth/legal-acceptance";
import type { GymSetup } from "./setup-draft";

export type SetupFailureKind = "network" | "unauthorized" | "refused" | "already" | "rate-limited" | "server";

type SetupResult = { ok: true; businessId: string } | { ok: false; failure: { kind: SetupFailureKind } };

/** Creates the gym with its first branch. It has no request key: the server refuses a second gym instead. */
export async function submitGymSetup(setup: GymSetup): Promise<SetupResult> {
  // Thrown outside the try, so it reaches the caller with its own text instead of being classified
  // as a failed request.
  if (!staffApi) throw new Error("Live staff sign-in is unavailable in this build.");
  try {
    const { businessId } = await staffApi.base.onboardingOwner(setup);
    return { ok: true, businessId };
  } catch (failure) {
    return { ok: false, failure: classifySetupFailure(failure) };
  }
}

export function classifySetupFailure(failure: unknown): { kind: SetupFailureKind } {
  return { kind: KINDS[readFailure(failure).kind] };
}

/**
 * The Record type makes the compiler ask for an entry whenever a failure kind is added.
 */
const KINDS: Record<FailureKind, SetupFailureKind> = {
  "no-answer": "network",
  unauthorized: "unauthorized",
  forbidden: "refused",
  conflict: "already",
  "too-many": "rate-limited",
  "not-found": "server",
  invalid: "server",
  server: "server",
};

/** Whether the acceptance of the new gym's owner was recorded. */
export async function recordSetupLegalAcceptance(businessId: string): Promise<boolean> {
  const { ok } = await sendLegalAcceptance({ businessId });
  if (ok) await rememberLegalAcceptedForSession();
  return ok;
}
