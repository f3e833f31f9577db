/*
 * Holds the state behind the terms screen and moves the person on when there is nothing left to
 * ask. The stored acceptance is read twice: once on mount for the loading state, and again when
 * the session is confirmed, to skip the screen. Accepting loads the account, records the
 * acceptance with the server, remembers it on the phone and then opens the route that came out.
 */
import { useEffect, useState } from "react";
import { staffApi } from "@/api/staff-api";
import { readLegalAccepted, recordAccountLegalAcceptance, rememberLegalAccepted } from "@/auth/legal-acceptance";
import { readAccount } from "@/auth/read-account";
import { useStaffSession } from "@/auth/use-staff-session";
import { isBindingUnconfirmed, readSessionAccount } from "@/data/local/scopes/session-account";
import { useSave } from "@/data/saves/use-save";
import { openScreen } from "@/features/frame/open-screen";
import { useAsync } from "@/ui/loading/use-async";

const OFFLINE_COPY = "Connect to the internet to accept the terms.";

export function useTermsAcceptance() {
  const session = useStaffSession();
  const { status } = session.state;
  const stored = useAsync(readSessionAcceptance, []);
  const [checked, setChecked] = useState(false);
  const { busy, problem, save } = useSave({ title: "Terms and privacy" });

  useEffect(() => {
    if (status === "resolving") return;
    // Without an online session nothing can be accepted: offline goes to the live area, anything
    // else back to the start. The void keeps the promise from being returned to React as a
    // cleanup.
    if (status !== "signed-in") return void openScreen(status === "signed-in-offline" ? "/staff/live" : "/");
    let isOpen = true;
    // Read now, as the session read may just have bound the phone to another account.
    void readSessionAcceptance().then((accepted) => {
      if (accepted && isOpen) void openScreen("/gate");
    });
    // A read that ends after the screen has closed, or after the status changed, must not navigate
    // any more.
    return () => {
      isOpen = false;
    };
  }, [status]);

  function accept() {
    save(async () => {
      // The work answers with a text when it did not go through and with null when it did.
      if (!checked) return "Please accept the Terms of Service and Privacy Policy.";
      const outcome = await acceptTerms();
      if ("message" in outcome) return outcome.message;
      void openScreen(outcome.route);
      return null;
    });
  }

  return { session, isLoading: stored.status === "loading", checked, toggle: () => setChecked(!checked), error: problem, busy, accept };
}

/** An acceptance stored for an account that may not be the one signed in does not count; the gate would send it back here. */
async function readSessionAcceptance(): Promise<boolean> {
  const accepted = await readLegalAccepted(await readSessionAccount());
  // Asked after both reads, so it tells how the binding stands at the end of them.
  return accepted && !isBindingUnconfirmed();
}

type AcceptOutcome = { route: "/gate" | "/staff/login" } | { message: string };

/**
 * Failures come back as values: an ended session is a route to the sign-in, everything else a
 * message that leaves the person here.
 */
async function acceptTerms(): Promise<AcceptOutcome> {
  if (!staffApi) return { message: "Live staff sign-in is not configured in this build." };
  const me = await readAccount();
  if (!me.ok) {
    if (me.kind === "unauthorized") return { route: "/staff/login" };
    return { message: me.kind === "unavailable" ? OFFLINE_COPY : "Your account could not be loaded. Try again." };
  }
  const recorded = await recordAccountLegalAcceptance();
  if (recorded.ok) {
    // Waited for, so the move to the gate starts only once the acceptance is stored under this
    // account.
    await rememberLegalAccepted(me.data.account.id);
    return { route: "/gate" };
  }
  if (recorded.failure.kind === "unauthorized") return { route: "/staff/login" };
  return { message: recorded.failure.kind === "network" ? OFFLINE_COPY : "Your acceptance could not be recorded. Try again." };
}
