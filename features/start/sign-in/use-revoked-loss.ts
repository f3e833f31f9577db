import { useEffect, useRef, useState } from "react";
import { askForAccount } from "@/auth/read-account";

type Loss = number | "unknown";

/** Unsent saves that went when the account lost its last gym; told once, to that account alone. */
export function useRevokedLoss(isSignedInOnline: boolean) {
  const [loss, setLoss] = useState<Loss | null>(null);
  const taking = useRef<Promise<Loss | null>>(null);
  useEffect(() => {
    if (!isSignedInOnline) return;
    let isCurrent = true;
    taking.current = takeRevokedLoss(() => isCurrent);
    void taking.current.then((taken) => {
      if (taken !== null && isCurrent) setLoss(taken);
    });
    return () => {
      isCurrent = false;
    };
  }, [isSignedInOnline]);
  return { loss, dismiss: () => setLoss(null), isTold: async () => (await taking.current) !== null };
}

/** Whether the sign-in screen has such a loss to tell. */
export async function isRevokedLossUntold(accountId: string): Promise<boolean> {
  const sync = await import("@/data/local/sync/sync-state");
  const lastScope = await sync.readLastScope();
  if (lastScope?.accountId !== accountId) return false;
  await import("@/data/local/scopes/scope-wipes").then((engine) => engine.restoreAccessRevokedLosses());
  return sync.accessRevokedLosses.has(lastScope);
}

async function takeRevokedLoss(isWanted: () => boolean): Promise<Loss | null> {
  try {
    const [engine, sync] = await Promise.all([import("@/data/local/scopes/scope-wipes"), import("@/data/local/sync/sync-state")]);
    await engine.restoreAccessRevokedLosses();
    const lastScope = await sync.readLastScope();
    if (!lastScope) return null;
    const { account } = await askForAccount();
    // Taking it forgets it, so nobody takes it for a screen that has left.
    return isWanted() ? engine.consumeAccessRevokedLoss(lastScope, account.id) : null;
  } catch {
    return null;
  }
}
