import { SafeAreaView } from "react-native-safe-area-context";
import { useStaffSession } from "@/auth/use-staff-session";
import { NoGymPanel } from "@/features/frame/no-gym-panel";
import { SignedInOnly } from "@/features/frame/signed-in-only";
import { useThemeColors } from "@/ui/theme/theme";
import { isMemberSegment } from "./member-segments";
import { MembersColumn } from "./members-column";
import { SignedInMemberAccess } from "./signed-in-member-access";
import { useMembersAhead } from "./use-members-ahead";
import { useMembersGym } from "./use-members-gym";

/** The Members tab. A link may name the gym and the part of its members to begin with. */
export function LiveMembersScreen({ businessId, segment }: { businessId?: string; segment?: string }) {
  const colors = useThemeColors();
  const session = useStaffSession();
  const gymId = useMembersGym(businessId);
  const routeSegment = typeof segment === "string" ? segment : undefined;
  const ahead = useMembersAhead(gymId, isMemberSegment(segment) ? segment : "all");
  const isSignedIn = session.state.status === "signed-in" || session.state.status === "signed-in-offline";
  return (
    <SafeAreaView role="main" edges={["top", "bottom"]} style={{ flex: 1, backgroundColor: colors.background }}>
      {isSignedIn && gymId ? (
        <SignedInMemberAccess businessId={gymId} routeSegment={routeSegment} ahead={ahead} />
      ) : (
        <MembersColumn>
          <SignedInOnly session={session} signedOut="Sign in again to view live member records.">
            <NoGymPanel />
          </SignedInOnly>
        </MembersColumn>
      )}
    </SafeAreaView>
  );
}
