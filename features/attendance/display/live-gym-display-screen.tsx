import { useRouter } from "expo-router";
import { staffAuthDisabledMessage } from "@/api/staff-auth";
import { useScreenBusinessId } from "@/auth/selected-gym";
import { type StaffSession, useStaffSession } from "@/auth/use-staff-session";
import { TextPanel } from "@/features/frame/text-panel";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { BusinessChooser, DisplayPage, GymDisplayAccess } from "./gym-display-access";

/** The display needs the server throughout: a session that only works offline gets none. */
export function LiveGymDisplayScreen({ businessId: routeBusinessId }: { businessId?: string }) {
  const session = useStaffSession();
  const businessId = useScreenBusinessId(routeBusinessId);
  if (session.state.status === "signed-in") return businessId ? <GymDisplayAccess businessId={businessId} /> : <BusinessChooser />;
  return (
    <DisplayPage>
      <MissingSession session={session} />
    </DisplayPage>
  );
}

function MissingSession({ session: { state, refresh } }: { session: StaffSession }) {
  const router = useRouter();
  switch (state.status) {
    case "disabled":
      return <TextPanel title="Live staff unavailable" text={staffAuthDisabledMessage(state.reason) ?? ""} />;
    case "resolving":
      return <LoadingBlock what="your saved staff session" />;
    case "signed-out":
      return (
        <TextPanel title="Session ended" text="This device has no usable staff session. Sign in with a staff email code to continue.">
          <ActionButton label="Go to staff sign-in" onPress={() => router.replace("/staff/login")} />
        </TextPanel>
      );
    case "unavailable":
      return (
        <TextPanel title="API unavailable" text="The staff API could not be reached from this device.">
          <ActionButton label="Try again" onPress={() => void refresh()} />
        </TextPanel>
      );
    default:
      return null;
  }
}
