/*
 * Draws the staff sign-in screen once a session exists, from the login object and a few facts that
 * the caller hands in. It keeps no state itself: each button calls back into login or onOpen, and
 * the next render shows what came of it. Unsent saves and a revoked loss each get a panel of their
 * own, which stands for as long as its value is not null. While busy is true every button here is
 * disabled, so the choices cannot overlap.
 */
import { StartText, useNewsAtEnd } from "@/features/start/start-shell";
import { signOutDiscardLabel } from "@/features/start/warned-sign-out";
import { WarnedSignOutPanel } from "@/features/start/warned-sign-out-panel";
import { ActionButton } from "@/ui/blocks/action-button";
import { StatusLine } from "@/ui/blocks/status-line";
import { Panel, PanelTitle } from "./sign-in-blocks";
import { REVOKED_LOSS_TITLE, revokedLossCopy } from "./use-revoked-loss";
import type { StaffLogin } from "./use-staff-login";

type SignedInPanelProps = {
  login: StaffLogin;
  email: string | null;
  offline: boolean;
  onOpen: () => void;
};

export function SignedInPanel({ login, email, offline, onOpen }: SignedInPanelProps) {
  const { busy, leaving, unsent, revoked } = login;
  // One value serves both panels, and the unsent saves come first. With unsent 3 and loss 2 the
  // news is 3; once unsent turns null it becomes 2, and the screen scrolls again.
  useNewsAtEnd(unsent ?? revoked.loss);
  return (
    <Panel>
      <PanelTitle text="Signed in" />
      <StartText text={email || "Staff account"} />
      {offline ? <StartText text="Offline — the saved copy from this phone is used until the network returns." /> : null}
      <ActionButton label="Open live staff app" disabled={busy} onPress={onOpen} />
      <ActionButton variant="quiet" label={busy ? "Signing out…" : "Sign out"} disabled={busy} onPress={leaving.requestSignOut} />
      <WarnedSignOutPanel pending={leaving.pending} busy={busy} onConfirm={leaving.confirmSignOut} onCancel={leaving.cancelSignOutWarning} />
      {unsent === null ? null : (
        <Panel>
          <PanelTitle text="Unsent saves from a previous sign-in" />
          <StatusLine message={earlierSavesCopy(unsent)} />
          <ActionButton variant="quiet" label="Discard them and continue" disabled={busy} onPress={login.discardUnsent} />
          <ActionButton variant="quiet" label={signOutDiscardLabel(unsent)} disabled={busy} onPress={() => leaving.leaveKnowing(unsent)} />
        </Panel>
      )}
      {revoked.loss === null ? null : (
        <Panel>
          <PanelTitle text={REVOKED_LOSS_TITLE} />
          <StatusLine message={revokedLossCopy(revoked.loss)} />
          <ActionButton variant="quiet" label="Dismiss" disabled={busy} onPress={revoked.dismiss} />
        </Panel>
      )}
    </Panel>
  );
}

/**
 * Null must be sorted out by the caller. A 1 gives "1 unsent save", a 3 gives "3 unsent saves",
 * and "unknown" gives a sentence without a figure.
 */
function earlierSavesCopy(unsent: number | "unknown"): string {
  const what =
    unsent === "unknown"
      ? "This phone may hold saves that were never sent."
      : `This phone holds ${unsent} unsent ${unsent === 1 ? "save" : "saves"} from a previous sign-in.`;
  return `${what} Unsent saves wait on this phone and are sent when the account that made them opens their gym again.`;
}
