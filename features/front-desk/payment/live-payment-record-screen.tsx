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
import { ReportGate } from "./report-gate";

const COPY: DeskGateCopy = {
  signedOut: "Sign in again before recording a payment.",
  unavailableTitle: "Record payment unavailable",
  noCopy: "The staff API could not be reached and this phone has no saved copy of this gym yet. Sync once online before recording payments offline.",
  denied: "This account no longer has access to the selected gym. No payment data was requested.",
};

type LivePaymentRecordScreenProps = { businessId?: string; memberId?: string; memberLabel?: string };

/** Records a payment that a member reports. The money counts only once somebody has confirmed it in Payments. */
export function LivePaymentRecordScreen({ businessId: routeBusinessId, memberId, memberLabel }: LivePaymentRecordScreenProps) {
  const router = useRouter();
  const businessId = useScreenBusinessId(routeBusinessId);
  const goHome = () => router.dismissTo("/staff/live");
  return (
    <DeskFrame>
      <ThemedText role="heading" aria-level={1} style={styles.title}>
        Record payment
      </ThemedText>
      <ThemedText tone="muted" style={sharedStyles.meta}>
        Saves a pending report. Confirm it later in Payments.
      </ThemedText>
      <DeskGate
        businessId={businessId}
        copy={COPY}
        withoutGym={
          <TextPanel title="Gym not selected" text="Return to the live staff home and choose a gym first.">
            <ActionButton label="Back to live staff home" onPress={goHome} />
          </TextPanel>
        }
      >
        {(access) => <ReportGate {...access} gymName="This gym" initialMemberId={memberId ?? null} initialMemberLabel={memberLabel ?? null} />}
      </DeskGate>
      <ActionButton label="Back to live staff home" variant="quiet" onPress={goHome} />
    </DeskFrame>
  );
}

const styles = StyleSheet.create({
  title: { fontFamily: fontFamilies.bold, fontSize: typographyTokens.sizes.headline },
});
