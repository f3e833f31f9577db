/*
 * Puts the question of a sign-out that would lose unsent saves, and hands the answer to its
 * caller. It holds no state: it stands while pending is set, and confirming or cancelling is up to
 * the callbacks.
 */
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { StatusLine } from "@/ui/blocks/status-line";
import { useNewsAtEnd } from "./start-shell";
import { type SignOutWarning, signOutDiscardLabel, signOutWarningCopy } from "./warned-sign-out";

type WarnedSignOutPanelProps = {
  pending: SignOutWarning | null;
  busy: boolean;
  onConfirm: () => void;
  onCancel: () => void;
};

/** Asks before a sign-out discards unsent saves; draws nothing while there is nothing to ask. */
export function WarnedSignOutPanel({ pending, busy, onConfirm, onCancel }: WarnedSignOutPanelProps) {
  // Called before the early return, since hooks must run in each render. A count that grows from 1
  // to 2 scrolls into view again.
  useNewsAtEnd(pending);
  if (pending === null) return null;
  return (
    <Panel title="Unsent saves on this phone">
      <StatusLine message={signOutWarningCopy(pending)} />
      <ActionButton label={busy ? "Signing out…" : signOutDiscardLabel(pending)} disabled={busy} onPress={onConfirm} />
      <ActionButton variant="quiet" label="Keep me signed in" disabled={busy} onPress={onCancel} />
    </Panel>
  );
}
