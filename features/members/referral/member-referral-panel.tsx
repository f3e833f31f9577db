import { useState } from "react";
import { type ApiOutcome, readApiOutcome } from "@/api/api-outcome";
import { gymApi } from "@/api/gym-api";
import type { ApiClient } from "@/api/staff-api";
import { useSelectedStaffRole } from "@/features/frame/selected-staff-role";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { Panel } from "@/ui/blocks/panel";
import { Row } from "@/ui/blocks/row";
import { StatusLine } from "@/ui/blocks/status-line";
import { FormSheet } from "@/ui/forms/form-sheet";
import { useAsync } from "@/ui/loading/use-async";
import { ThemedText } from "@/ui/text/themed-text";
import { sharedStyles } from "@/ui/theme/shared-styles";
import { ReferralMemberSearch } from "./referral-member-search";
import {
  buildSetReferralInput,
  canManageReferral,
  mapReferralFailure,
  memberReferralFailureCopy,
  type ReferralPick,
  referralDisplayName,
} from "./referral-rules";

type MemberReferralPanelProps = { businessId: string; memberId: string; online: boolean };

/** Who brought the member to the gym. It needs the server: without an answer the panel is not there. */
export function MemberReferralPanel({ businessId, memberId, online }: MemberReferralPanelProps) {
  const role = useSelectedStaffRole(businessId);
  const load = useAsync(() => loadReferral(businessId, memberId), [businessId, memberId]);
  const [isOpen, setIsOpen] = useState(false);
  const [pick, setPick] = useState<ReferralPick | null>(null);
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState("");

  if (load.status === "loading") {
    return (
      <Panel title="Referral">
        <LoadingBlock what="the referral" />
      </Panel>
    );
  }
  if (load.status === "error" || !load.data.ok) return null;
  const { referral, referrerNumber } = load.data.data;

  const change = async (next: ReferralPick | null) => {
    if (busy) return;
    setBusy(true);
    setError("");
    try {
      await gymApi(businessId).members.setReferral(buildSetReferralInput(memberId, next));
      setPick(null);
      setIsOpen(false);
      load.reload();
    } catch (failure) {
      setError(mapReferralFailure(failure).message);
    }
    setBusy(false);
  };
  const open = () => {
    setPick(null);
    setError("");
    setIsOpen(true);
  };
  const alert = <StatusLine tone="danger" message={error} />;

  const name = referralDisplayName(referral);
  return (
    <Panel title="Referral">
      {referral ? (
        <>
          <Row
            label="Referred by"
            value={name ? [name, referrerNumber].filter(Boolean).join(" · ") : "Recorded, but no referrer name is available for this record."}
          />
          {referral.groupLabel ? <Row label="Group" value={referral.groupLabel} /> : null}
          {referral.note ? <Row label="Note" value={referral.note} /> : null}
        </>
      ) : (
        <ThemedText tone="muted" style={sharedStyles.meta}>
          No referral recorded for this member.
        </ThemedText>
      )}
      {canManageReferral(role) && online ? (
        <>
          <ActionButton label="Change referral" variant="quiet" onPress={open} />
          {referral ? <ActionButton label={busy ? "Working…" : "Clear referral"} variant="quiet" disabled={busy} onPress={() => change(null)} /> : null}
          {isOpen ? null : alert}
        </>
      ) : null}
      {canManageReferral(role) && !online ? (
        <ThemedText tone="muted" style={sharedStyles.meta}>
          {memberReferralFailureCopy.offline}
        </ThemedText>
      ) : null}
      <FormSheet visible={isOpen} title="Change referral" onClose={() => setIsOpen(false)}>
        <ReferralMemberSearch
          businessId={businessId}
          excludeMemberId={memberId}
          picked={pick}
          disabled={busy}
          onPick={(next) => {
            setPick(next);
            void change(next);
          }}
          onClear={() => setPick(null)}
        />
        {busy ? <LoadingBlock what="the referral save" /> : null}
        {alert}
      </FormSheet>
    </Panel>
  );
}

type Members = ApiClient["members"];
type LoadedReferral = { referral: Awaited<ReturnType<Members["referral"]>>["referral"]; referrerNumber: string | null };

function loadReferral(businessId: string, memberId: string): Promise<ApiOutcome<LoadedReferral>> {
  return readApiOutcome(async () => {
    const { members } = gymApi(businessId);
    const { referral } = await members.referral({ memberId });
    const referrerId = referral?.referrerMemberId;
    // The name is enough where the number cannot be read.
    const referrer = referrerId ? await members.get({ memberId: referrerId }).catch(() => null) : null;
    return { referral, referrerNumber: referrer?.memberNumber ?? null };
  });
}
