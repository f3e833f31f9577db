/*
 * Wraps the payment form in its page: it settles which gym is meant, lets the desk gate decide on
 * access, and hands what the gate grants to the report gate. Without a gym the panel for choosing
 * one stands in.
 */
import { useScreenBusinessId } from "@/auth/selected-gym";
import { AboveBackHome } from "@/features/frame/back-home";
import { DeskGate, type DeskGateCopy } from "@/features/frame/desk-gate";
import { NoGymPanel } from "@/features/frame/no-gym-panel";
import { Screen } from "@/features/frame/screen";
import { ReportGate } from "./report-gate";

const COPY: DeskGateCopy = {
  signedOut: "Sign in again before recording a payment.",
  unavailableTitle: "Record payment unavailable",
  noCopy: "The staff API could not be reached and this phone has no saved copy of this gym yet. Sync once online before recording payments offline.",
  denied: "This account no longer has access to the selected gym. No payment data was requested.",
};

/**
 * Both come from the link and may be absent. A missing `memberId` is passed on as null, so the
 * form starts without a chosen member.
 */
type LivePaymentRecordScreenProps = { businessId?: string; memberId?: string };

/** Records a payment that a member reports. The money counts only once somebody has confirmed it in Payments. */
export function LivePaymentRecordScreen({ businessId: routeBusinessId, memberId }: LivePaymentRecordScreenProps) {
  // The gate gets this result rather than the raw route value, which may be undefined.
  const businessId = useScreenBusinessId(routeBusinessId);
  return (
    <Screen kind="form" title="Record payment" intro="Saves a pending report. Confirm it later in Payments.">
      <AboveBackHome>
        <DeskGate businessId={businessId} copy={COPY} withoutGym={<NoGymPanel />}>
          {(access) => <ReportGate {...access} gymName="This gym" initialMemberId={memberId ?? null} />}
        </DeskGate>
      </AboveBackHome>
    </Screen>
  );
}
