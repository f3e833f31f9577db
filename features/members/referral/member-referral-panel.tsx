import { useState } from "react";
import { useSelectedStaffRole } from "@/features/frame/selected-staff-role";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { Panel } from "@/ui/blocks/panel";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { Row } from "@/ui/blocks/row";
import { StatusLine } from "@/ui/blocks/status-line";
import { FormSheet } from "@/ui/forms/form-sheet";
import { Note } from "@/ui/text/note";
import { ReferralMemberSearch } from "./referral-member-search";
import { canManageReferral, memberReferralFailureCopy, type ReferralPick, referralDisplayName } from "./referral-rules";
import { useMemberReferral } from "./use-member-referral";

type MemberReferralPanelProps = { businessId: string; memberId: string; online: boolean };

/** Who brought the member to the gym. It needs the server: without an answer the panel is not there. */
export function MemberReferralPanel({ businessId, memberId, online }: MemberReferralPanelProps) {
  const role = useSelectedStaffRole(businessId);
  const { load, busy, error, change, forgetError } = useMemberReferral(businessId, memberId);
  const [isOpen, setIsOpen] = useState(false);
  const [pick, setPick] = useState<ReferralPick | null>(null);

  if (load.status === "loading") {
    return (
      <Panel title="Referral">
        <LoadingBlock what="the referral" />
      </Panel>
    );
  }
  if (load.status === "error" || !load.data.ok) return null;
  const { referral, referrerNumber } = load.data.data;

  const save = (next: ReferralPick | null) =>
    change(next, () => {
      setPick(null);
      setIsOpen(false);
    });
  const open = () => {
    setPick(null);
    forgetError();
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
        <Note text="No referral recorded for this member." />
      )}
      {canManageReferral(role) && online ? (
        <>
          <ActionButton label="Change referral" variant="quiet" onPress={open} />
          {referral ? <ActionButton label={busy ? "Working…" : "Clear referral"} variant="quiet" disabled={busy} onPress={() => save(null)} /> : null}
          {isOpen ? null : alert}
        </>
      ) : null}
      {canManageReferral(role) && !online ? <Note text={memberReferralFailureCopy.offline} /> : null}
      <FormSheet visible={isOpen} title="Change referral" onClose={() => setIsOpen(false)}>
        <ReferralMemberSearch
          businessId={businessId}
          excludeMemberId={memberId}
          picked={pick}
          disabled={busy}
          onPick={(next) => {
            setPick(next);
            save(next);
          }}
          onClear={() => setPick(null)}
        />
        {busy ? <LoadingBlock what="the referral save" /> : null}
        {error ? <PinnedBar>{alert}</PinnedBar> : null}
      </FormSheet>
    </Panel>
  );
}
