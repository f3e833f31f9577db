import { type ApiOutcome, isUnanswered } from "@/api/api-outcome";
import type { ApiClient } from "@/api/staff-api";
import type { StaffSessionState } from "@/auth/staff-offline-session";

type RootRoute = "/gate" | "/staff/live" | "/staff/login" | "/welcome";

/** The screen that the application opens with; null while that cannot be said. `firstLaunchSeen` is null until it was read. */
export function decideRootRoute(session: StaffSessionState, firstLaunchSeen: boolean | null): RootRoute | null {
  switch (session.status) {
    case "signed-in":
      return "/gate";
    case "signed-in-offline":
      return "/staff/live";
    case "resolving":
      return null;
    default:
      if (firstLaunchSeen === null) return null;
      return firstLaunchSeen ? "/staff/login" : "/welcome";
  }
}

/** What the server said about the account when the gate asked. */
export type GateAnswers = {
  me: ApiOutcome<Awaited<ReturnType<ApiClient["me"]>>>;
  onboarding: ApiOutcome<Awaited<ReturnType<ApiClient["onboarding"]>>>;
};

export type GateDestination = "sign-in" | "retry" | "/staff/live" | "/waiting" | "/setup";

/** An ended session wins over every other failure. */
export function destinationFor({ me, onboarding }: GateAnswers): GateDestination {
  if (me.ok && onboarding.ok) {
    return decideGateDestination({ membershipCount: me.data.memberships.length, onboardingCompleted: onboarding.data.onboardingCompleted });
  }
  return [me, onboarding].some((outcome) => !outcome.ok && outcome.kind === "unauthorized") ? "sign-in" : "retry";
}

type Account = { membershipCount: number; onboardingCompleted: boolean };

export function decideGateDestination({ membershipCount, onboardingCompleted }: Account): "/staff/live" | "/waiting" | "/setup" {
  if (membershipCount > 0) return "/staff/live";
  return onboardingCompleted ? "/waiting" : "/setup";
}

/** The saved copy stands in for a server that is away or failing, never for one that refuses. */
export function shouldGateContinueOffline(answers: GateAnswers, hasBoundLastScope: boolean): boolean {
  return hasBoundLastScope && destinationFor(answers) === "retry" && [answers.me, answers.onboarding].every((outcome) => outcome.ok || isUnanswered(outcome));
}

type TermsGateFacts = { destination: GateDestination; termsAccepted: boolean; signedInOffline: boolean };

/** Terms are asked for only before the live area, and only while they can be accepted. */
export function applyTermsGate({ destination, termsAccepted, signedInOffline }: TermsGateFacts): GateDestination | "/terms" {
  if (destination === "sign-in") return "sign-in";
  if (signedInOffline) return "/staff/live";
  return destination === "/staff/live" && !termsAccepted ? "/terms" : destination;
}

export function isSignedIn({ status }: StaffSessionState): boolean {
  return status === "signed-in" || status === "signed-in-offline";
}
