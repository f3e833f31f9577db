/*
 * Works out where an account belongs once it has signed in, and opens that screen. Three readings
 * feed the decision: the server's answers, the accepted terms of the account they name, and the
 * scope saved on this device. From them each render derives a route, then a screen to leave for,
 * and an effect opens it. The returned view covers the time until then and the cases where nobody
 * can be sent on.
 */
import { useEffect } from "react";
import { isUnanswered, readApiOutcome } from "@/api/api-outcome";
import { accountApi } from "@/api/gym-api";
import { staffApi } from "@/api/staff-api";
import { whenLostGymsLeft } from "@/auth/leave-lost-gyms";
import { readLegalAccepted } from "@/auth/legal-acceptance";
import { readAccountSoon } from "@/auth/read-account";
import { useStaffSession } from "@/auth/use-staff-session";
import { openScreen } from "@/features/frame/open-screen";
import { isRevokedLossUntold, tellRevokedLoss } from "@/features/start/sign-in/use-revoked-loss";
import { applyTermsGate, destinationFor, type GateAnswers, isSignedIn, shouldGateContinueOffline } from "@/features/start/start-routes";
import { answeredSoon } from "@/platform/network/silent-connection";
import { useAnswer, useAsync } from "@/ui/loading/use-async";

type GateView =
  | { kind: "opening" }
  /** This build has no server address. */
  | { kind: "not-configured" }
  | { kind: "unreachable"; canContinueOffline: boolean; retry: () => void }
  | { kind: "session-ended" };

/** Asks the server where the account belongs and goes there; says what to show until then. */
export function useGate(): GateView {
  const { state: session } = useStaffSession();
  // One unanswered reading of the two is enough for the whole to count as unanswered.
  const answers = useAnswer(askServer, [], ({ me, onboarding }) => isUnanswered(me) || isUnanswered(onboarding));
  const boundLastScope = useAsync(readBoundLastScope, []);

  // Null until the server has been heard, which keeps the account, the destination and the route
  // null too.
  const known = answers.status === "ready" ? answers.data : null;
  const accountId = known?.me.ok ? known.me.data.account.id : null;
  // Without an account there is nothing to look up, so it gives true at once. A new accountId
  // starts a new reading.
  const acceptance = useAsync(async () => !accountId || readLegalAccepted(accountId), [accountId]);

  const destination = known && destinationFor(known);
  // While the acceptance loads, termsAccepted below would be false, and an account that has long
  // accepted would be treated as if it had not. The route waits instead. A reading that failed
  // does count as not accepted.
  const waitsForAcceptance = destination === "/staff/live" && acceptance.status === "loading";
  const route =
    destination && !waitsForAcceptance
      ? applyTermsGate({
          destination,
          termsAccepted: acceptance.status === "ready" && acceptance.data,
          signedInOffline: session.status === "signed-in-offline",
        })
      : null;
  // A scope that is still loading or could not be read counts as no saved copy.
  const canContinueOffline = known !== null && shouldGateContinueOffline(known, boundLastScope.status === "ready" && boundLastScope.data !== null);

  const leaveFor = decideLeaving();
  // Navigation is a side effect and has to wait until after the render. The dependency is a plain
  // string, so renders that reach the same decision don't open the screen again.
  useEffect(() => {
    if (leaveFor) void openScreen(leaveFor);
  }, [leaveFor]);

  /** The server's word counts while the session is still being read; the saved copy only once somebody is known to be signed in. */
  function decideLeaving() {
    // Comes first: a session known to be signed out leaves at once, whatever the server's answers
    // say.
    if (session.status !== "resolving" && !isSignedIn(session)) return "/";
    // The sign-in screen tells it only once the session is confirmed.
    if (known?.isLossUntold && session.status !== "signed-in-offline") return session.status === "signed-in" ? "/staff/login" : null;
    if (route === "sign-in") return "/staff/login";
    // With a usable copy and a signed-in session the gate goes on by itself. While the session is
    // still resolving it stays, and the view offers the retry.
    if (route === "retry") return canContinueOffline && isSignedIn(session) ? "/staff/live" : null;
    return route;
  }

  // The reading fails as a whole when askServer throws, as it does in a build without a staffApi.
  if (answers.status === "error") return { kind: "not-configured" };
  if (route === "retry") return { kind: "unreachable", canContinueOffline, retry: answers.reload };
  return { kind: route === "sign-in" ? "session-ended" : "opening" };
}

async function askServer(): Promise<GateAnswers & { isLossUntold: boolean }> {
  if (!staffApi) throw new Error("Live staff sign-in is unavailable in this build.");
  const hasCopy = async () => (await readBoundLastScope()) !== null;
  const [me, onboarding] = await Promise.all([readAccountSoon(hasCopy), readApiOutcome(() => answeredSoon(accountApi().onboarding(), hasCopy))]);
  // A loss can be looked up only for a known account, so a failed account reading gives false.
  return { me, onboarding, isLossUntold: me.ok && (await isLossUntold(me.data.account.id)) };
}

async function isLossUntold(accountId: string): Promise<boolean> {
  // A loss already waiting to be told is reported right away; otherwise the telling is left to run
  // later, without holding up the gate.
  if (await isRevokedLossUntold(accountId)) return true;
  // Over a slow network the server's word on a lost gym comes when the gate has led on.
  void whenLostGymsLeft().then(() => tellRevokedLoss(accountId));
  return false;
}

async function readBoundLastScope() {
  const engine = await import("@/data/local/scopes/scope-decisions");
  return engine.readSessionBoundLastScope();
}
