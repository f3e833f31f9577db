import { useState } from "react";
import { googleWebClientId, requestGoogleIdToken } from "@/auth/google-signin";
import { hasSignedOut, type StaffActionResult } from "@/auth/staff-session";
import { useStaffSession } from "@/auth/use-staff-session";
import { useOneAtATime } from "@/data/saves/use-one-at-a-time";
import { openScreen } from "@/features/frame/open-screen";
import { useWarnedSignOut } from "@/features/start/warned-sign-out";
import { useIsShown } from "@/platform/page/in-front";
import { reconcileAfterSignIn } from "./reconcile-after-sign-in";
import { isCompleteStaffCode, isEmailAddress, normalizeStaffCode } from "./sign-in-input";
import { useRevokedLoss } from "./use-revoked-loss";

/**
 * Signing in: e-mail → code → signed in → gate, or Google → signed in → gate. Unsent saves of an earlier sign-in hold the
 * way to the gate until the person has decided about them.
 */
export function useStaffLogin() {
  const { state, refresh, sendCode, verifyCode, signInWithGoogle, signOut } = useStaffSession();
  const [email, setEmail] = useState("");
  const [code, setCode] = useState("");
  const [step, setStep] = useState<"email" | "code">("email");
  const [method, setMethod] = useState<"google" | "email">(googleWebClientId() ? "google" : "email");
  const { busy: working, run } = useOneAtATime();
  const [error, setError] = useState<string | null>(null);
  const [notice, setNotice] = useState<string | null>(null);
  const [unsent, setUnsent] = useState<number | "unknown" | null>(null);
  const revoked = useRevokedLoss(state.status === "signed-in");
  const leaving = useWarnedSignOut({ signOut: signOutHere, onSignedOut: () => undefined });
  const busy = working || leaving.busy;
  const isOpen = useIsShown();

  /** One request at a time, and none while somebody signs out. */
  function send(work: () => Promise<void>): void {
    if (leaving.busy) return;
    setError(null);
    run(work);
  }

  function submitEmail() {
    const address = email.trim();
    if (!isEmailAddress(address)) return setError("Enter a valid email address.");
    send(async () => {
      const result = await sendCode(address);
      if (!result.ok) return setError(result.message);
      setEmail(address);
      setStep("code");
      setNotice("If this email has staff access, a six-digit code was sent. Enter it below.");
    });
  }

  function submitCode() {
    if (!isCompleteStaffCode(code)) return setError("Enter the six-digit code from the email.");
    send(async () => settle(await verifyCode(email.trim(), code)));
  }

  function submitGoogle() {
    send(async () => {
      const token = await requestGoogleIdToken();
      if (token.ok) return settle(await signInWithGoogle(token.idToken));
      if (token.kind === "message") setError(token.message);
    });
  }

  /** The way on is not waited for: the screen is free for whoever opens the gym by the button. */
  function settle(result: StaffActionResult): void {
    if (result.ok) void goOn();
    else setError(result.message);
  }

  async function goOn(): Promise<void> {
    const next = await reconcileAfterSignIn();
    // What was lost is read here, and the person goes on by the button.
    const isLossTold = await revoked.isTold();
    if (hasSignedOut()) return;
    if (next.action === "warn") setUnsent(next.total);
    else if (!isLossTold) openGate();
  }

  function discardUnsent(): void {
    send(async () => {
      await import("@/data/local/scopes/scope-wipes").then((engine) => engine.confirmWipeOtherScopes()).catch(() => undefined);
      openGate();
    });
  }

  /** Leads on after a sign-in, but not somebody who went on by the button meanwhile: it would take them out of their work. */
  function openGate(): void {
    if (!isOpen.current) return;
    startOver();
    setNotice(null);
    void openScreen("/gate");
  }

  function startOver(): void {
    setUnsent(null);
    revoked.dismiss();
    setCode("");
    setStep("email");
  }

  async function tryAgain(): Promise<void> {
    setError(null);
    await refresh();
  }

  async function signOutHere(): Promise<void> {
    const result = await signOut();
    startOver();
    setEmail("");
    if (result.ok) setNotice(null);
    setError(result.ok ? null : result.message);
  }

  const isSignedIn = state.status === "signed-in" || state.status === "signed-in-offline";
  return {
    state,
    tryAgain,
    busy,
    // The session may be confirmed by itself, after a sign-in that read as failed.
    error: isSignedIn ? null : error,
    notice,
    unsent,
    revoked,
    leaving,
    discardUnsent,
    form: {
      method,
      hasGoogle: googleWebClientId() !== null,
      chooseMethod(chosen: "google" | "email") {
        setError(null);
        setMethod(chosen);
      },
      submitGoogle,
      step,
      email,
      setEmail,
      submitEmail,
      code,
      setCode: (text: string) => setCode(normalizeStaffCode(text)),
      submitCode,
      useOtherEmail() {
        setCode("");
        setNotice(null);
        setError(null);
        setStep("email");
      },
    },
  };
}

export type StaffLogin = ReturnType<typeof useStaffLogin>;
