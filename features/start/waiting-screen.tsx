/*
 * Holds a signed-in account that has no gym, until it is let in or signs out. "Check again"
 * decides nothing here: it opens the gate, which asks anew. An effect watches the session and
 * sends the person back to the start when it ends.
 */
import { useEffect } from "react";
import { useStaffSession } from "@/auth/use-staff-session";
import { openScreen } from "@/features/frame/open-screen";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { isSignedIn } from "./start-routes";
import { StartShell, StartText } from "./start-shell";
import { useWarnedSignOut } from "./warned-sign-out";
import { WarnedSignOutPanel } from "./warned-sign-out-panel";

/** For an account that belongs to no gym yet. */
export function WaitingScreen() {
  const { state, signOut } = useStaffSession();
  const leaving = useWarnedSignOut({ signOut, onSignedOut: () => openScreen("/staff/login") });

  // A session still being read counts as staying. Otherwise the screen would leave for "/" on its
  // first render, before the status is known.
  const mayStay = state.status === "resolving" || isSignedIn(state);
  useEffect(() => {
    if (!mayStay) void openScreen("/");
  }, [mayStay]);

  return (
    <StartShell title="Waiting for approval" centered>
      <Panel title="No gym access yet">
        <StartText text="Ask Tovrek to approve your gym, or ask your gym owner to invite you. Once that is done, check again below." />
        <ActionButton label="Check again" disabled={leaving.busy} onPress={() => openScreen("/gate")} />
        <ActionButton variant="quiet" label={leaving.busy ? "Signing out…" : "Sign out"} disabled={leaving.busy} onPress={leaving.requestSignOut} />
        <WarnedSignOutPanel pending={leaving.pending} busy={leaving.busy} onConfirm={leaving.confirmSignOut} onCancel={leaving.cancelSignOutWarning} />
      </Panel>
    </StartShell>
  );
}
