/*
 * Frames the form for adding a member with a title, the desk gate and a way back. The gym comes
 * from the route through useScreenBusinessId, and the gate hands its access on to the loader,
 * which fetches the branches and draws the form.
 */
import { useRouter } from "expo-router";
import { useScreenBusinessId } from "@/auth/selected-gym";
import { DeskGate, type DeskGateCopy } from "@/features/frame/desk-gate";
import { NoGymPanel } from "@/features/frame/no-gym-panel";
import { Screen } from "@/features/frame/screen";
import { ActionButton } from "@/ui/blocks/action-button";
import { CreateMemberLoader } from "./create-member-loader";

const COPY: DeskGateCopy = {
  signedOut: "Sign in again to add live member records.",
  unavailableTitle: "Add member unavailable",
  noCopy: "The staff API could not be reached and this phone has no saved copy of this gym yet. Sync once online before adding members offline.",
  denied: "This account no longer has access to the selected gym. No member data was requested.",
};

export function LiveMemberAddScreen({ businessId: routeBusinessId }: { businessId?: string }) {
  const router = useRouter();
  // An empty id becomes null, so the gate and the way back both see one value for no gym.
  const businessId = useScreenBusinessId(routeBusinessId) || null;
  const goBack = () => {
    if (businessId) router.dismissTo({ pathname: "/staff/live/members", params: { businessId } });
    else router.dismissTo("/staff/live");
  };
  // The loader is keyed by the gym, so another gym mounts a fresh form and nothing typed for the
  // former one carries over.
  return (
    <Screen kind="form" title="Add a member" intro="Leave the member number blank to let the gym counter assign one.">
      <DeskGate businessId={businessId} copy={COPY} withoutGym={<NoGymPanel />}>
        {(access) => <CreateMemberLoader key={access.businessId} {...access} />}
      </DeskGate>
      <ActionButton label="Back to members" variant="quiet" onPress={goBack} />
    </Screen>
  );
}
