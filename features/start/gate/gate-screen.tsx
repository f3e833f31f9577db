/*
 * Turns the view that useGate decides on into one of four panels. The hook also does the
 * navigating, so mounting this screen is enough to send somebody on; the panels only cover the
 * wait and the cases where a person has to act.
 */
import type { ReactNode } from "react";
import { openScreen } from "@/features/frame/open-screen";
import { SignInButton } from "@/features/frame/sign-in-button";
import { StartShell, StartText } from "@/features/start/start-shell";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { Panel } from "@/ui/blocks/panel";
import { useGate } from "./use-gate";

/** Between sign-in and gym. It is seen only while the server is asked, or when it gave no usable answer. */
export function GateScreen() {
  const view = useGate();
  // There is no default, so a kind added to the gate's views needs a case here as well.
  switch (view.kind) {
    case "not-configured":
      return (
        <GateShell title="Live staff unavailable">
          <Panel title="Sign-in is not configured">
            <StartText text="This build cannot reach the staff API. Reinstall a build with a configured API origin and sign in again." />
          </Panel>
        </GateShell>
      );
    // Retry asks the server again. The offline button appears only if the hook found that the
    // saved copy may be used.
    case "unreachable":
      return (
        <GateShell title="Tovrek not reachable">
          <Panel title="Could not load your gym access">
            <StartText text="The staff API could not be reached from this device. Your sign-in is kept — try again when the network returns." />
            <ActionButton label="Try again" onPress={view.retry} />
            {view.canContinueOffline ? <ActionButton variant="quiet" label="Continue offline" onPress={() => openScreen("/staff/live")} /> : null}
          </Panel>
        </GateShell>
      );
    case "session-ended":
      return (
        <GateShell title="Session ended">
          <Panel title="Sign in again">
            <StartText text="Your staff session has expired or was ended. Sign in again to continue." />
            <SignInButton />
          </Panel>
        </GateShell>
      );
    // Also shown for the moment between the choice of a destination and the screen change.
    case "opening":
      return (
        <GateShell title="Opening your gym…">
          <LoadingBlock what="your gym access" />
        </GateShell>
      );
  }
}

function GateShell({ title, children }: { title: string; children: ReactNode }) {
  return (
    <StartShell centered title={title}>
      {children}
    </StartShell>
  );
}
