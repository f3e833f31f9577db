/*
 * Builds the Members tab from the session and the gym: with both at hand it shows the member list
 * and the header actions, otherwise the way to sign in or the panel for a missing gym. The early
 * read is started here, above that choice, and handed down to the list.
 */
import { useRouter } from "expo-router";
import { useScreenBusinessId } from "@/auth/selected-gym";
import { useKnownStaffSession } from "@/auth/use-staff-session";
import { NoGymPanel } from "@/features/frame/no-gym-panel";
import { NotificationBell } from "@/features/frame/notification-bell";
import { Screen } from "@/features/frame/screen";
import { useSelectedStaffRole } from "@/features/frame/selected-staff-role";
import { SignedInOnly } from "@/features/frame/signed-in-only";
import { AddMemberButton } from "./add-member-button";
import { isMemberSegment } from "./member-segments";
import { SignedInMemberAccess } from "./signed-in-member-access";
import { useEarlyMembers } from "./use-early-members";

/** The Members tab. A link may name the gym and the part of its members to begin with. */
export function LiveMembersScreen({ businessId, segment }: { businessId?: string; segment?: string }) {
  const session = useKnownStaffSession();
  const gymId = useScreenBusinessId(businessId);
  // A route parameter can arrive as an array at run time, whatever its type says. A string that
  // names no segment is still passed on; the list checks it.
  const routeSegment = typeof segment === "string" ? segment : undefined;
  // Hooks must run on every render, so this one is called even without a gym or a session. An
  // unknown segment is read as "all".
  const early = useEarlyMembers(gymId, isMemberSegment(segment) ? segment : "all");
  // Being signed in offline counts too, so the list can still open without a connection.
  const isSignedIn = session.state.status === "signed-in" || session.state.status === "signed-in-offline";
  return (
    <Screen
      kind="list"
      title="Members"
      intro="Search, open a member, or add a new one."
      beside={isSignedIn && gymId ? <MembersActions businessId={gymId} /> : undefined}
    >
      {isSignedIn && gymId ? (
        <SignedInMemberAccess businessId={gymId} routeSegment={routeSegment} early={early} />
      ) : (
        <SignedInOnly session={session} signedOut="Sign in again to view live member records.">
          <NoGymPanel />
        </SignedInOnly>
      )}
    </Screen>
  );
}

/**
 * Stands apart so that the role is looked up only once there is a gym id.
 */
function MembersActions({ businessId }: { businessId: string }) {
  const router = useRouter();
  return (
    <>
      <NotificationBell businessId={businessId} role={useSelectedStaffRole(businessId)} />
      <AddMemberButton onPress={() => router.navigate({ pathname: "/staff/live/members/add", params: { businessId } })} />
    </>
  );
}
