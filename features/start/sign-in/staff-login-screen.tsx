/*
 * Shows the staff sign-in and swaps its middle part by the status of the session. The login state
 * is made once, at the top, and handed down, so the form, the signed-in panel and the message
 * lines all speak of the same attempt. A notice stands above that part and an error below it.
 */
import { staffAuthDisabledMessage } from "@/api/staff-auth";
import { openScreen } from "@/features/frame/open-screen";
import { StartShell, StartText, useNewsAtEnd } from "@/features/start/start-shell";
import { ActionButton } from "@/ui/blocks/action-button";
import { StatusLine } from "@/ui/blocks/status-line";
import { useWaitingLine } from "@/ui/loading/use-waiting-line";
import { Notice, Panel } from "./sign-in-blocks";
import { SignInForm } from "./sign-in-form";
import { SignedInPanel } from "./signed-in-panel";
import { type StaffLogin, useStaffLogin } from "./use-staff-login";

export function StaffLoginScreen() {
  const login = useStaffLogin();
  return (
    <StartShell title="Staff sign-in">
      <StartText text="Email code sign-in for Tovrek staff, on the native app only." />
      <Notice text="This is a live staff session for the Tovrek Gym app." />
      {/* "Enter it below": it stands above the code field. */}
      <StatusLine message={login.state.status === "signed-out" ? login.notice : null} />
      <SessionPart login={login} />
      <ErrorLine message={login.error} />
    </StartShell>
  );
}

function ErrorLine({ message }: { message: string | null }) {
  // Has to run below StartShell, which provides the scrolling. Called in StaffLoginScreen itself,
  // the hook would find the empty default of the context and never scroll.
  useNewsAtEnd(message);
  return <StatusLine tone="danger" message={message} />;
}

/**
 * A component of its own, so that the waiting hook is mounted only while the session is being
 * read.
 */
function SessionCheck() {
  return <StatusLine message={useWaitingLine("Checking for an existing session…")} />;
}

/** What the person can do, by what is known of the session. */
function SessionPart({ login }: { login: StaffLogin }) {
  const { state, busy } = login;
  switch (state.status) {
    case "disabled":
      return <Notice label="Sign-in unavailable" text={staffAuthDisabledMessage(state.reason) ?? ""} />;
    case "resolving":
      return <SessionCheck />;
    case "unavailable":
      return (
        <Panel>
          <StartText text="The staff API is not reachable right now." />
          <ActionButton label="Try again" disabled={busy} onPress={login.tryAgain} />
        </Panel>
      );
    case "signed-out":
      return <SignInForm form={login.form} busy={busy} />;
    // Both signed-in states end here, online and offline. They share one panel and differ only in
    // the offline flag, and the button leads to the gate in either case.
    default:
      return <SignedInPanel login={login} email={state.email} offline={state.status === "signed-in-offline"} onOpen={() => openScreen("/gate")} />;
  }
}
