import { useRouter } from "expo-router";
import type { ReactNode } from "react";
import { staffAuthDisabledMessage } from "@/api/staff-auth";
import type { StaffSession } from "@/auth/use-staff-session";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { TextPanel } from "./text-panel";

type SignedInOnlyProps = {
  session: StaffSession;
  /** What signing in again is for. */
  signedOut: string;
  children: ReactNode;
};

/** Shows a screen to whoever is signed in, also without a network, and says to everybody else what is missing. */
export function SignedInOnly({ session: { state, refresh }, signedOut, children }: SignedInOnlyProps) {
  const router = useRouter();
  switch (state.status) {
    case "disabled":
      return <TextPanel title="Live staff unavailable" text={staffAuthDisabledMessage(state.reason) ?? ""} />;
    case "resolving":
      return <LoadingBlock what="your staff session" />;
    case "signed-out":
      return (
        <TextPanel title="Session ended" text={signedOut}>
          <ActionButton label="Go to staff sign-in" onPress={() => router.replace("/staff/login")} />
        </TextPanel>
      );
    case "unavailable":
      return (
        <TextPanel title="Session unavailable" text="The staff session could not be confirmed on this device.">
          <ActionButton label="Try again" onPress={refresh} />
        </TextPanel>
      );
    default:
      return children;
  }
}
