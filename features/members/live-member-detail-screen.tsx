/*
 * Shows one member's record from the two ids of a link, once somebody is signed in. If either id
 * is absent, a panel stands in place of the record. The button back to the members lies outside
 * the sign-in check, so it is there in both cases.
 */
import { useRouter } from "expo-router";
import { useKnownStaffSession } from "@/auth/use-staff-session";
import { Screen } from "@/features/frame/screen";
import { SignedInOnly } from "@/features/frame/signed-in-only";
import { TextPanel } from "@/features/frame/text-panel";
import { SignedInMemberDetail } from "@/features/members/record/signed-in-member-detail";
import { useBackToList } from "@/features/shell/way-back";
import { ActionButton } from "@/ui/blocks/action-button";

/** One member's record. The link names both the gym and the member, also one who waits on this phone to be sent. */
export function LiveMemberDetailScreen({ businessId, memberId }: { businessId?: string; memberId?: string }) {
  const router = useRouter();
  const backToList = useBackToList();
  const session = useKnownStaffSession();
  // The declared types do not bind a link: a repeated parameter can arrive as an array, which
  // counts as no gym here.
  const gymId = typeof businessId === "string" ? businessId : null;
  // Without a gym there is no list to name, so the way back leads to the live staff page instead.
  const toMembers = () => (gymId ? backToList({ pathname: "/staff/live/members", params: { businessId: gymId } }) : router.dismissTo("/staff/live"));
  return (
    <Screen title="Member record">
      <SignedInOnly session={session} signedOut="Sign in again to view live member records.">
        {gymId && typeof memberId === "string" ? (
          <SignedInMemberDetail businessId={gymId} memberId={memberId} />
        ) : (
          <TextPanel title="Member unavailable" text="Return to the member list and choose a member again." />
        )}
      </SignedInOnly>
      <ActionButton label="Back to members" variant="quiet" onPress={toMembers} />
    </Screen>
  );
}
