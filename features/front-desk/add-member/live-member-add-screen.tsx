import { useRouter } from "expo-router";
import { StyleSheet } from "react-native";
import { useScreenBusinessId } from "@/data/live/selected-gym";
import { TextPanel } from "@/features/shell/text-panel";
import { ActionButton } from "@/ui/action-button";
import { sharedStyles } from "@/ui/shared-styles";
import { fontFamilies, typographyTokens } from "@/ui/theme";
import { ThemedText } from "@/ui/themed-text";
import { DeskFrame } from "../desk-frame";
import { DeskGate, type DeskGateCopy } from "../desk-gate";
import { CreateMemberLoader } from "./create-member-loader";

const COPY: DeskGateCopy = {
  signedOut: "Sign in again to add live member records.",
  unavailableTitle: "Add member unavailable",
  noCopy: "The staff API could not be reached and this phone has no saved copy of this gym yet. Sync once online before adding members offline.",
  denied: "This account no longer has access to the selected gym. No member data was requested.",
};

export function LiveMemberAddScreen({ businessId: routeBusinessId }: { businessId?: string }) {
  const router = useRouter();
  const businessId = useScreenBusinessId(routeBusinessId) || null;
  const goBack = () => {
    if (businessId) router.dismissTo({ pathname: "/staff/live/members", params: { businessId } });
    else router.dismissTo("/staff/live");
  };
  return (
    <DeskFrame>
      <ThemedText role="heading" aria-level={1} style={styles.title}>
        Add a member
      </ThemedText>
      <ThemedText tone="muted" style={sharedStyles.meta}>
        Leave the member number blank to let the gym counter assign one.
      </ThemedText>
      <DeskGate businessId={businessId} copy={COPY} withoutGym={<NoGym />}>
        {(access) => <CreateMemberLoader key={access.businessId} {...access} />}
      </DeskGate>
      <ActionButton label="Back to members" variant="quiet" onPress={goBack} />
    </DeskFrame>
  );
}

function NoGym() {
  const router = useRouter();
  return (
    <TextPanel title="Gym not selected" text="Return to the live staff home and choose a gym first.">
      <ActionButton label="Back to live staff home" onPress={() => router.dismissTo("/staff/live")} />
    </TextPanel>
  );
}

const styles = StyleSheet.create({ title: { fontFamily: fontFamilies.bold, fontSize: typographyTokens.sizes.headline } });
