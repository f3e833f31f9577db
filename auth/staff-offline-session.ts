import type { CachedOfflineSession } from "@/api/cached-session";
import type { StaffAuthDisabledReason } from "@/api/staff-auth";
import type { OnlineValidation } from "@/data/local/scopes/session-account";

type Person = { email: string | null; name: string | null };

/** Who is signed in, as one screen knows it. */
export type StaffSessionState =
  /** Being read: screens wait. */
  | { status: "resolving" }
  /** This build has no usable server address; final. */
  | { status: "disabled"; reason: StaffAuthDisabledReason }
  | ({ status: "signed-in" } & Person)
  /** Without a network, on the strength of an earlier check by the server. */
  | ({ status: "signed-in-offline"; accountId: string } & Person)
  | { status: "signed-out" }
  /** The server gave no usable answer, and the phone may not go on without one. */
  | { status: "unavailable" };

/** What one reading of the session found. */
export type SessionProbe = ({ kind: "online" } & Person) | ({ kind: "offline"; accountId: string } & Person) | { kind: "signed-out" } | { kind: "unavailable" };

export type OfflineSessionFacts = {
  /** The session read failed without any answer from the server. */
  networkError: boolean;
  storedAccountId: string | null;
  cached: CachedOfflineSession | null;
  lastOnlineValidation: OnlineValidation | null;
  nowMs: number;
};

export type OfflineSessionDecision = ({ offline: true; accountId: string } & Person) | { offline: false; accountId: null; email: null; name: null };

export const OFFLINE_SESSION_GRACE_DAYS = 7;
export const OFFLINE_SESSION_CLOCK_SKEW_MS = 5 * 60_000;

const GRACE_MS = OFFLINE_SESSION_GRACE_DAYS * 24 * 60 * 60_000;
const NOT_OFFLINE: OfflineSessionDecision = { offline: false, accountId: null, email: null, name: null };

/** Only the remembered account may go on, while its session lasts and for a week after the server last confirmed it. */
export function decideOfflineSession({ networkError, storedAccountId, cached, lastOnlineValidation, nowMs }: OfflineSessionFacts): OfflineSessionDecision {
  if (!networkError || !storedAccountId || cached?.accountId !== storedAccountId || cached.expiresAtMs <= nowMs) return NOT_OFFLINE;
  if (lastOnlineValidation?.accountId !== storedAccountId || !Number.isFinite(lastOnlineValidation.atMs)) return NOT_OFFLINE;
  const elapsedMs = nowMs - lastOnlineValidation.atMs;
  if (elapsedMs < -OFFLINE_SESSION_CLOCK_SKEW_MS || elapsedMs > GRACE_MS) return NOT_OFFLINE;
  return { offline: true, accountId: cached.accountId, email: cached.email, name: cached.name };
}

export function sessionStateForProbe(probe: SessionProbe): StaffSessionState {
  switch (probe.kind) {
    case "online":
      return { status: "signed-in", email: probe.email, name: probe.name };
    case "offline":
      return { status: "signed-in-offline", accountId: probe.accountId, email: probe.email, name: probe.name };
    default:
      return { status: probe.kind };
  }
}

/** Null when nothing changed, so that the screen is not drawn again. */
export function decideQuietRevalidation(current: StaffSessionState, probe: SessionProbe): StaffSessionState | null {
  const isSame =
    current.status === "signed-in-offline" &&
    probe.kind === "offline" &&
    current.accountId === probe.accountId &&
    current.email === probe.email &&
    current.name === probe.name;
  return isSame ? null : sessionStateForProbe(probe);
}
