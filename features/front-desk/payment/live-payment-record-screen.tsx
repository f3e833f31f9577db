import { useRouter } from "expo-router";
import { useScreenBusinessId } from "@/auth/selected-gym";
import { DeskGate, type DeskGateCopy } from "@/features/frame/desk-gate";
import { NO_GYM } from "@/features/frame/no-gym-panel";
import { Screen } from "@/features/frame/screen";
import { TextPanel } from "@/features/frame/text-panel";
import { ActionButton } from "@/ui/blocks/action-button";
import { ReportGate } from "./report-gate";

const COPY: DeskGateCopy = {
  signedOut: "Sign in again before recording a payment.",
  unavailableTitle: "Record payment unavailable",
  noCopy: "The staff API could not be reached and this phone has no saved copy of this gym yet. Sync once online before recording payments offline.",
  denied: "This account no longer has access to the selected gym. No payment data was requested.",
};

type LivePaymentRecordScreenProps = { businessId?: string; memberId?: string };

/** Records a payment that a member reports. The money counts only once somebody has confirmed it in Payments. */
export function LivePaymentRecordScreen({ businessId: routeBusinessId, memberId }: LivePaymentRecordScreenProps) {
  const router = useRouter();
  const businessId = useScreenBusinessId(routeBusinessId);
  return (
    <Screen kind="form" title="Record payment" intro="Saves a pending report. Confirm it later in Payments.">
      <DeskGate businessId={businessId} copy={COPY} withoutGym={<TextPanel {...NO_GYM} />}>
        {(access) => <ReportGate {...access} gymName="This gym" initialMemberId={memberId ?? null} />}
      </DeskGate>
      <ActionButton label="Back to live staff home" variant="quiet" onPress={() => router.dismissTo("/staff/live")} />
    </Screen>
  );
}
