import type { ReactNode } from "react";
import { useScreenBusinessId } from "@/auth/selected-gym";
import { useKnownStaffSession } from "@/auth/use-staff-session";
import { NotificationBell } from "./notification-bell";
import { Screen } from "./screen";
import { useSelectedStaffRole } from "./selected-staff-role";
import { ONLINE_SESSION_COPY, SignedInOnly } from "./signed-in-only";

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
  const session = useKnownStaffSession();
  return (
    <Screen title={title} intro={intro} kind={kind} beside={<GymBell routeBusinessId={routeBusinessId} />}>
      <SignedInOnly session={session} {...ONLINE_SESSION_COPY} resolving={resolving}>
        {children}
      </SignedInOnly>
    </Screen>
  );
}

function GymBell({ routeBusinessId }: { routeBusinessId: string | null }) {
  const businessId = useScreenBusinessId(routeBusinessId);
  return <NotificationBell businessId={businessId} role={useSelectedStaffRole(businessId)} />;
}
