import type { ReactNode } from "react";
import { staffAuthDisabledMessage } from "@/api/staff-auth";
import type { StaffSession } from "@/auth/use-staff-session";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { SignInButton } from "./sign-in-button";
import { TextPanel } from "./text-panel";

type SignedInOnlyProps = {
  session: StaffSession;
  /** What signing in again is for. */
  signedOut: string;
  unavailable?: { title: string; text: string };
  /** Stands there while the session is being read. */
  resolving?: ReactNode;
  children: ReactNode;
};

/** Shows a screen to whoever is signed in, also without a network, and says to everybody else what is missing. */
export function SignedInOnly({
  session: { state, refresh },
  signedOut,
  unavailable = { title: "Session unavailable", text: "The staff session could not be confirmed on this device." },
  resolving = <LoadingBlock what="your staff session" />,
  children,
}: SignedInOnlyProps) {
  switch (state.status) {
    case "disabled":
      return <TextPanel title="Live staff unavailable" text={staffAuthDisabledMessage(state.reason) ?? ""} />;
    case "resolving":
      return resolving;
    case "signed-out":
      return (
        <TextPanel title="Session ended" text={signedOut}>
          <SignInButton />
        </TextPanel>
      );
    case "unavailable":
      return (
        <TextPanel {...unavailable}>
          <ActionButton label="Try again" onPress={refresh} />
        </TextPanel>
      );
    default:
      return children;
  }
}

/** For the screens that live on the server's answers. */
export const ONLINE_SESSION_COPY = {
  signedOut: "This device has no usable staff session. Sign in with a staff email code to continue.",
  unavailable: { title: "API unavailable", text: "The staff API could not be reached from this device." },
};
