import { useState } from "react";
import type { UnsentOutboxSummary } from "@/data/local/scopes/scope-decisions";
import { signOutPendingCopy, signOutPendingUnknownCopy } from "@/data/outbox/outbox";
import { countSavesUnderWay } from "@/data/saves/saves-under-way";
import { useOneAtATime } from "@/data/saves/use-one-at-a-time";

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
 * idle → counting → signing out, or → warning → counting → signing out | warning of more | idle. A press while counting or
 * signing out is ignored.
 */
export function useWarnedSignOut({ signOut, onSignedOut }: WarnedSignOutOptions) {
  const [pending, setPending] = useState<SignOutWarning | null>(null);
  const { busy, run } = useOneAtATime();

  function requestSignOut(): void {
    run(async () => {
      const warning = await readSignOutWarning();
      if (warning === null) await leave();
      else setPending(warning);
    });
  }

  /** A save that was under way may have been kept here since the warning was read: then it is told too. */
  function leaveKnowing(announced: SignOutWarning | null): void {
    run(async () => {
      const warning = await readSignOutWarning();
      if (isAnnounced(warning, announced)) await leave();
      else setPending(warning);
    });
  }

  async function leave(): Promise<void> {
    const hasLeft = await signOut().then(
      () => true,
      () => false,
    );
    if (!hasLeft) return;
    setPending(null);
    onSignedOut();
  }

  function cancelSignOutWarning(): void {
    if (!busy) setPending(null);
  }

  return { pending, busy, requestSignOut, confirmSignOut: () => leaveKnowing(pending), leaveKnowing, cancelSignOutWarning };
}

/** Whether staff who agreed to lose the announced saves lose no others. */
function isAnnounced(warning: SignOutWarning | null, announced: SignOutWarning | null): boolean {
  if (warning === null || announced === "unknown") return true;
  return warning !== "unknown" && warning <= (announced ?? 0);
}

async function readSignOutWarning(): Promise<SignOutWarning | null> {
  try {
    const { readUnsentOutboxSummary } = await import("@/data/outbox/outbox-db");
    // Counted first: one that gets no answer moves into the outbox meanwhile.
    const underWay = countSavesUnderWay();
    const kept = await readUnsentOutboxSummary();
    return decideSignOutWarning(kept && { ...kept, total: kept.total + underWay });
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
