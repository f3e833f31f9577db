import { useRef, useState } from "react";
import type { UnsentOutboxSummary } from "@/data/local/scope-decisions";
import { signOutPendingCopy, signOutPendingUnknownCopy } from "@/data/outbox/outbox";

/** The unsent saves that a sign-out would discard; "unknown" when they cannot be counted. */
export type SignOutWarning = number | "unknown";

type WarnedSignOutOptions = {
  /** Reports a failure by its own means, not by failing. */
  signOut: () => Promise<unknown>;
  /** Runs after every sign-out, also when the screen has left meanwhile. */
  onSignedOut: () => void;
};

/**
 * Stands before every sign-out button, so that no unsent save is discarded unannounced.
 * idle → counting → signing out, or → warning → signing out | idle. A press while counting or signing out is ignored.
 */
export function useWarnedSignOut({ signOut, onSignedOut }: WarnedSignOutOptions) {
  const [pending, setPending] = useState<SignOutWarning | null>(null);
  const [busy, setBusy] = useState(false);
  const running = useRef(false);

  async function alone<Result>(work: () => Promise<Result>): Promise<Result | "ignored"> {
    if (running.current) return "ignored";
    running.current = true;
    setBusy(true);
    return work().finally(() => {
      running.current = false;
      setBusy(false);
    });
  }

  async function requestSignOut(): Promise<void> {
    const warning = await alone(readSignOutWarning);
    if (warning === "ignored") return;
    if (warning === null) await confirmSignOut();
    else setPending(warning);
  }

  async function confirmSignOut(): Promise<void> {
    const outcome = await alone(() =>
      signOut().then(
        () => "signed-out" as const,
        () => "failed" as const,
      ),
    );
    if (outcome !== "signed-out") return;
    setPending(null);
    onSignedOut();
  }

  function cancelSignOutWarning(): void {
    if (!running.current) setPending(null);
  }

  return { pending, busy, requestSignOut, confirmSignOut, cancelSignOutWarning };
}

async function readSignOutWarning(): Promise<SignOutWarning | null> {
  try {
    const { readUnsentOutboxSummary } = await import("@/data/outbox/outbox-db");
    return decideSignOutWarning(await readUnsentOutboxSummary());
  } catch {
    return "unknown";
  }
}

export function decideSignOutWarning(summary: UnsentOutboxSummary | null): SignOutWarning | null {
  if (!summary) return "unknown";
  return summary.total > 0 ? summary.total : null;
}

export function signOutWarningCopy(warning: SignOutWarning): string {
  return warning === "unknown" ? signOutPendingUnknownCopy : signOutPendingCopy(warning);
}

export function signOutDiscardLabel(warning: SignOutWarning): string {
  return warning === "unknown" ? "Sign out and discard unsent saves" : `Sign out and discard ${warning} unsent ${warning === 1 ? "save" : "saves"}`;
}
