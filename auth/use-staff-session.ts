import { useCallback, useEffect, useRef, useState } from "react";
import { getStaffSessionEpoch } from "@/api/session-epoch";
import { staffAuth } from "@/api/staff-auth";
import { subscribeForeground } from "@/platform/device/application-state";
import { askUntilAnswered } from "@/platform/network/ask-again";
import { subscribeAnswered } from "@/platform/network/silent-connection";
import { useInFront } from "@/platform/page/in-front";
import { decideQuietRevalidation, type StaffSessionState, sessionStateForProbe } from "./staff-offline-session";
import {
  probeStaffSession,
  type SignInOutcome,
  type StaffActionResult,
  sendSignInCode,
  signInWithCode,
  signInWithGoogleToken,
  signOutStaff,
} from "./staff-session";

export type StaffSession = {
  state: StaffSessionState;
  /** Shows "resolving" and reads the session anew. */
  refresh: () => Promise<void>;
  sendCode: (email: string) => Promise<StaffActionResult>;
  verifyCode: (email: string, code: string) => Promise<StaffActionResult>;
  signInWithGoogle: (idToken: string) => Promise<StaffActionResult>;
  /** Goes on to its end when the screen has left. */
  signOut: () => Promise<StaffActionResult>;
};

const START: StaffSessionState = staffAuth.enabled ? { status: "resolving" } : { status: "disabled", reason: staffAuth.reason };

/**
 * Who is signed in, read by each screen for itself when it opens. What the server has not confirmed is read again, unseen, whenever
 * the application comes to the front or the server answers anybody, and now and then while the screen is in front. The actions are
 * the same functions for the life of the screen.
 */
export function useStaffSession(): StaffSession {
  const [state, setState] = useState(START);
  const [actions] = useState(() => sessionActions(setState));
  const latest = useRef(state);
  useEffect(() => {
    latest.current = state;
  }, [state]);

  /** Gives whether the server has answered. What nobody asked for takes no screen away without an answer, and with it a form. */
  const revalidate = useCallback(async (isReturn = false) => {
    if (!isUnconfirmed(latest.current)) return false;
    const probe = await probeStaffSession();
    if (!isUnconfirmed(latest.current) || (probe.kind === "unavailable" && !isReturn)) return false;
    const changed = decideQuietRevalidation(latest.current, probe);
    if (changed) setState(changed);
    return !isUnconfirmed(sessionStateForProbe(probe));
  }, []);
  useInFront(isUnconfirmed(state) ? () => askUntilAnswered(() => revalidate()) : null);

  useEffect(() => {
    void actions.refresh();
    const stopHearingAnswers = subscribeAnswered(() => void revalidate());
    const stopHearingForeground = subscribeForeground((inForeground) => {
      if (inForeground) void revalidate(true);
    });
    return () => {
      stopHearingAnswers();
      stopHearingForeground();
    };
  }, [actions, revalidate]);

  return { state, ...actions };
}

const isUnconfirmed = ({ status }: StaffSessionState): boolean => status === "signed-in-offline" || status === "unavailable";

/** What the last reading found, as long as the session is the same one. */
let known: { epoch: number; state: StaffSessionState } | null = null;

/**
 * The same for a screen that works for whoever is signed in: until its own reading has ended, what the last one found stands. A form,
 * or whatever else chooses between live and offline as it opens, waits until that is confirmed.
 */
export function useKnownStaffSession(): StaffSession & { isConfirmed: boolean } {
  const session = useStaffSession();
  const [standIn, setStandIn] = useState(() => (known?.epoch === getStaffSessionEpoch() ? known.state : null));
  const isResolving = session.state.status === "resolving";
  if (standIn && !isResolving) setStandIn(null);
  return { ...session, state: (isResolving && standIn) || session.state, isConfirmed: !isResolving };
}

function sessionActions(show: (state: StaffSessionState) => void): Omit<StaffSession, "state"> {
  const settle = ({ result, state }: SignInOutcome) => {
    if (state) show(state);
    return result;
  };
  return {
    async refresh() {
      if (!staffAuth.enabled) return;
      show({ status: "resolving" });
      const state = sessionStateForProbe(await probeStaffSession());
      known = state.status === "signed-in" || state.status === "signed-in-offline" ? { epoch: getStaffSessionEpoch(), state } : null;
      show(state);
    },
    sendCode: sendSignInCode,
    verifyCode: async (email, code) => settle(await signInWithCode(email, code)),
    signInWithGoogle: async (idToken) => settle(await signInWithGoogleToken(idToken)),
    async signOut() {
      const result = await signOutStaff();
      if (staffAuth.enabled) show({ status: "signed-out" });
      return result;
    },
  };
}
