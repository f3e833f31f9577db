import { useRouter } from "expo-router";
import { StyleSheet } from "react-native";
import { staffAuthDisabledMessage } from "@/auth/staff-auth";
import { useStaffSession } from "@/auth/use-staff-session";
import { useScreenBusinessId } from "@/data/live/selected-gym";
import { useScopeAccess } from "@/data/outbox/hooks";
import { RouteScopeGuard } from "@/features/shell/sync/route-scope-guard";
import { TextPanel } from "@/features/shell/text-panel";
import { ActionButton } from "@/ui/action-button";
import { LoadingBlock } from "@/ui/loading-block";
import { sharedStyles } from "@/ui/shared-styles";
import { fontFamilies, typographyTokens } from "@/ui/theme";
import { ThemedText } from "@/ui/themed-text";
import { requireStaffApi } from "../require-staff-api";
import { ReportFrame } from "./report-frame";
import { ReportGate } from "./report-gate";

type LivePaymentRecordScreenProps = { businessId?: string; memberId?: string; memberLabel?: string };

/** Records a payment that a member reports. The money counts only once somebody has confirmed it in Payments. */
export function LivePaymentRecordScreen(route: LivePaymentRecordScreenProps) {
  const router = useRouter();
  return (
    <ReportFrame>
      <ThemedText role="heading" aria-level={1} style={styles.title}>
        Record payment
      </ThemedText>
      <ThemedText tone="muted" style={sharedStyles.meta}>
        Saves a pending report. Confirm it later in Payments.
      </ThemedText>
      <SessionBody {...route} />
      <ActionButton label="Back to live staff home" variant="quiet" onPress={() => router.dismissTo("/staff/live")} />
    </ReportFrame>
  );
}

function SessionBody({ businessId: routeBusinessId, memberId, memberLabel }: LivePaymentRecordScreenProps) {
  const router = useRouter();
  const { state, refresh } = useStaffSession();
  const businessId = useScreenBusinessId(routeBusinessId);
  switch (state.status) {
    case "disabled":
      return <TextPanel title="Live staff unavailable" text={staffAuthDisabledMessage(state.reason) ?? ""} />;
    case "resolving":
      return <LoadingBlock what="your staff session" />;
    case "signed-out":
      return (
        <TextPanel title="Session ended" text="Sign in again before recording a payment.">
          <ActionButton label="Go to staff sign-in" onPress={() => router.replace("/staff/login")} />
        </TextPanel>
      );
    case "unavailable":
      return (
        <TextPanel title="Session unavailable" text="The staff session could not be confirmed on this device.">
          <ActionButton label="Try again" onPress={refresh} />
        </TextPanel>
      );
  }
  if (!businessId) {
    return (
      <TextPanel title="Gym not selected" text="Return to the live staff home and choose a gym first.">
        <ActionButton label="Back to live staff home" onPress={() => router.dismissTo("/staff/live")} />
      </TextPanel>
    );
  }
  return <ReportAccess businessId={businessId} initialMemberId={memberId ?? null} initialMemberLabel={memberLabel ?? null} />;
}

async function readMe() {
  const me = await requireStaffApi().base.me();
  return { accountId: me.account.id, memberBusinessIds: me.memberships.map((membership) => membership.business_id) };
}

type ReportAccessProps = { businessId: string; initialMemberId: string | null; initialMemberLabel: string | null };

function ReportAccess({ businessId, ...initial }: ReportAccessProps) {
  const access = useScopeAccess({ businessId, readMe });
  switch (access.status) {
    case "loading":
      return <LoadingBlock what="gym access" />;
    case "failed":
      return (
        <TextPanel
          title="Record payment unavailable"
          text="The staff API could not be reached and this phone has no saved copy of this gym yet. Sync once online before recording payments offline."
        />
      );
    case "denied":
      return <TextPanel title="Gym access changed" text="This account no longer has access to the selected gym. No payment data was requested." />;
  }
  const { accountId, online } = access;
  return (
    <RouteScopeGuard key={`${accountId}:${businessId}`} accountId={accountId} businessId={businessId}>
      <ReportGate {...initial} businessId={businessId} accountId={accountId} online={online} gymName="This gym" />
    </RouteScopeGuard>
  );
}

const styles = StyleSheet.create({
  title: { fontFamily: fontFamilies.bold, fontSize: typographyTokens.sizes.headline },
});
