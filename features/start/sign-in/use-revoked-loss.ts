import { useEffect, useRef, useState } from "react";
import { askForAccount } from "@/auth/read-account";
import { addLosses, type Loss } from "@/data/local/scopes/loss-record";
import { readSessionAccount } from "@/data/local/scopes/session-account";
import { confirmDialog } from "@/platform/page/confirm-dialog";

/** Unsent saves that went when the account lost a gym; told once, to that account alone. */
export function useRevokedLoss(isSignedInOnline: boolean) {
  const [loss, setLoss] = useState<Loss | null>(null);
  const taking = useRef<Promise<Loss | null>>(null);
  useEffect(() => {
    if (!isSignedInOnline) return;
    let isCurrent = true;
    taking.current = askForAccount()
      .then(({ account }) => takeRevokedLoss(account.id, () => isCurrent))
      .catch(() => null);
    void taking.current.then((taken) => {
      if (taken !== null && isCurrent) setLoss(taken);
    });
    return () => {
      isCurrent = false;
    };
  }, [isSignedInOnline]);
  return { loss, dismiss: () => setLoss(null), isTold: async () => (await taking.current) !== null };
}

/** For whoever is past the sign-in screen already: it would take them out of their work. */
export async function tellRevokedLoss(accountId: string): Promise<void> {
  // Somebody else may have signed in since.
  if ((await readSessionAccount()) !== accountId) return;
  const loss = await takeRevokedLoss(accountId);
  if (loss !== null) await confirmDialog({ title: REVOKED_LOSS_TITLE, message: revokedLossCopy(loss), confirmLabel: "OK" });
}

/** Whether the sign-in screen has such a loss to tell. */
export async function isRevokedLossUntold(accountId: string): Promise<boolean> {
  return (await readLosses()).scopesOf(accountId).length > 0;
}

/** Over all gyms of the account: the one that it lost need not be the one that was open last. */
async function takeRevokedLoss(accountId: string, isWanted = () => true): Promise<Loss | null> {
  const [losses, { consumeAccessRevokedLoss }] = await Promise.all([readLosses(), import("@/data/local/scopes/scope-wipes")]);
  // Taking it forgets it, so nobody takes it for a screen that has left.
  if (!isWanted()) return null;
  const taken = losses.scopesOf(accountId).map((scope) => consumeAccessRevokedLoss(scope, accountId) ?? 0);
  return taken.length > 0 ? taken.reduce(addLosses) : null;
}

async function readLosses() {
  const [engine, { accessRevokedLosses }] = await Promise.all([import("@/data/local/scopes/scope-wipes"), import("@/data/local/sync/sync-state")]);
  await engine.restoreAccessRevokedLosses();
  return accessRevokedLosses;
}

export const REVOKED_LOSS_TITLE = "Unsent saves were discarded";

export function revokedLossCopy(loss: Loss): string {
  if (loss === "unknown") return "Unsent saves on this phone were discarded because your access to that gym was removed.";
  const [saves, were] = loss === 1 ? ["save", "was"] : ["saves", "were"];
  return `${loss} unsent ${saves} (including cash reports) ${were} discarded because your access to that gym was removed.`;
}
