import { type DisplayChallenge, type GymDisplayFailure, type GymDisplayPhase, type GymDisplayState, heldChallenge } from "./gym-display-rules";

/** Until the server has said otherwise. */
export const GYM_DISPLAY_REFRESH_SECONDS = 30;
/** A code is replaced at the latest this long before it expires. */
export const GYM_DISPLAY_MARGIN_MS = 10_000;

/** How far the server's clock is ahead of this phone's monotonic one, which nobody can set. */
export function clockSkewMs(serverNow: string, localMs: number): number {
  return Date.parse(serverNow) - localMs;
}

export function serverTimeMs(localMs: number, skewMs: number): number {
  return localMs + skewMs;
}

/** When the next code is due, by the server's clock. */
export function rotationDueMs({ issuedAt, expiresAt }: DisplayChallenge, refreshSeconds: number = GYM_DISPLAY_REFRESH_SECONDS): number {
  const issuedMs = Date.parse(issuedAt);
  const expiresMs = Date.parse(expiresAt);
  if (Number.isNaN(issuedMs)) return 0;
  const byRefresh = issuedMs + refreshSeconds * 1000;
  return expiresMs > issuedMs ? Math.min(byRefresh, expiresMs - GYM_DISPLAY_MARGIN_MS) : byRefresh;
}

export function refreshDelayMs(dueMs: number, nowMs: number): number {
  return Math.max(0, dueMs - nowMs);
}

export function displayCountdownSeconds(expiresAt: string, nowMs: number): number {
  return Math.max(0, Math.floor((Date.parse(expiresAt) - nowMs) / 1000));
}

export function isChallengeLive(expiresAt: string, nowMs: number): boolean {
  return Date.parse(expiresAt) > nowMs;
}

/** 45s, 1m, 2m 5s */
export function countdownLabel(seconds: number): string {
  const whole = Math.max(0, Math.floor(seconds));
  if (whole < 60) return `${whole}s`;
  return whole % 60 === 0 ? `${whole / 60}m` : `${Math.floor(whole / 60)}m ${whole % 60}s`;
}

export function expiredStageCopy(phase: GymDisplayPhase, failure: GymDisplayFailure | null = null): string {
  if (phase !== "unreachable") return "Code expired. Waiting for the next one…";
  return failure === null || failure === "unavailable" ? "Code expired — reconnecting" : "Code expired";
}

export type GymDisplayStage = {
  /** Null once the code has run out. */
  token: string | null;
  live: boolean;
  seconds: number;
  countdown: string;
  notice: string;
  /** Stands in place of a code that has run out. */
  expiredLabel: string;
};

/** What the screen shows of a code; null when there is none to show. The countdown runs to the expiry, not to the next code. */
export function gymDisplayStageView(state: GymDisplayState, nowMs: number): GymDisplayStage | null {
  const challenge = heldChallenge(state);
  if (!challenge) return null;
  const live = isChallengeLive(challenge.expiresAt, nowMs);
  const seconds = displayCountdownSeconds(challenge.expiresAt, nowMs);
  const countdown = countdownLabel(seconds);
  const expiredLabel = expiredStageCopy(state.phase, state.phase === "unreachable" ? state.failure : null);
  return { token: live ? challenge.token : null, live, seconds, countdown, notice: live ? `New code in ${countdown}` : expiredLabel, expiredLabel };
}
