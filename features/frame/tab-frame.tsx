import type { ReactNode } from "react";
import { staffAuthDisabledMessage } from "@/api/staff-auth";
import { useScreenBusinessId } from "@/auth/selected-gym";
import { useStaffSession } from "@/auth/use-staff-session";
import { ActionButton } from "@/ui/blocks/action-button";
import { NotificationBell } from "./notification-bell";
import { openScreen } from "./open-screen";
import { Screen } from "./screen";
import { useSelectedStaffRole } from "./selected-staff-role";
import { TextPanel } from "./text-panel";

type TabFrameProps = {
  title: string;
  intro: string;
  kind?: "page" | "list";
  /** The gym that the screen's link names; the bell counts for it. */
  routeBusinessId: string | null;
  /** Stands there while the session is being read. */
  resolving: ReactNode;
  /** Drawn once somebody is signed in, also without a network. */
  children: ReactNode;
};

/** A screen with the bell beside its title, and with what a missing session needs. */
export function TabFrame({ title, intro, kind, routeBusinessId, resolving, children }: TabFrameProps) {
  return (
    <Screen title={title} intro={intro} kind={kind} beside={<GymBell routeBusinessId={routeBusinessId} />}>
      <SessionBody resolving={resolving}>{children}</SessionBody>
    </Screen>
  );
}

function GymBell({ routeBusinessId }: { routeBusinessId: string | null }) {
  const businessId = useScreenBusinessId(routeBusinessId);
  return <NotificationBell businessId={businessId} role={useSelectedStaffRole(businessId)} />;
}

function SessionBody({ resolving, children }: Pick<TabFrameProps, "resolving" | "children">) {
  const { state, refresh } = useStaffSession();
  switch (state.status) {
    case "disabled":
      return <TextPanel title="Live staff unavailable" text={staffAuthDisabledMessage(state.reason) ?? ""} />;
    case "resolving":
      return resolving;
    case "signed-out":
      return (
        <TextPanel title="Session ended" text="This device has no usable staff session. Sign in with a staff email code to continue.">
          <ActionButton label="Go to staff sign-in" onPress={() => openScreen("/staff/login")} />
        </TextPanel>
      );
    case "unavailable":
      return (
        <TextPanel title="API unavailable" text="The staff API could not be reached from this device.">
          <ActionButton label="Try again" onPress={refresh} />
        </TextPanel>
      );
    default:
      return children;
  }
}
