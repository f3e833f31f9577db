/*
 * Shows the recorded referral of one member and lets an owner or admin change or clear it while
 * online. A candidate chosen in the sheet goes to the save at once, with no separate confirm step,
 * and clearing takes the same path with null as the pick. The pick and the open sheet are local
 * state, while the referral itself comes in through `known`, so the rows change only when the
 * parent hands over a newly read record.
 */
import { useState } from "react";
import type { StaffRole } from "@/features/frame/role-rights";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { Panel } from "@/ui/blocks/panel";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { Row } from "@/ui/blocks/row";
import { StatusLine } from "@/ui/blocks/status-line";
import { FormSheet } from "@/ui/forms/form-sheet";
import { Note } from "@/ui/text/note";
import type { MemberReferral } from "./read-referral";
import { ReferralMemberSearch } from "./referral-member-search";
import { canManageReferral, memberReferralFailureCopy, type ReferralPick, referralDisplayName } from "./referral-rules";
import { useMemberReferral } from "./use-member-referral";

type MemberReferralPanelProps = {
  businessId: string;
  memberId: string;
  role: StaffRole | null;
  online: boolean;
  /** Null when it could not be read. */
  known: MemberReferral | null;
};

/** Who brought the member to the gym. It needs the server: without an answer the panel is not there. */
export function MemberReferralPanel({ businessId, memberId, role, online, known }: MemberReferralPanelProps) {
  const referral = known?.referral ?? null;
  const { busy, status, change, forgetStatus } = useMemberReferral({ businessId, memberId, known });
  const [isOpen, setIsOpen] = useState(false);
  const [pick, setPick] = useState<ReferralPick | null>(null);
  // This return stands below the hooks because React needs the same hooks in the same order on
  // each render, also when `known` turns null or comes back.
  if (!known) return null;

  // The callback runs only once the change counts as saved. After a failure the sheet stays open
  // with the pick still showing, so the message appears beside the choice it concerns.
  const save = (next: ReferralPick | null) =>
    change(next, () => {
      setPick(null);
      setIsOpen(false);
    });
  const open = () => {
    // A pick left by a failed attempt and its message would otherwise greet the next opening.
    setPick(null);
    forgetStatus();
    setIsOpen(true);
  };
  // Shown in one place at a time: inside the sheet while that is open, otherwise under the
  // buttons, which is where the outcome of a clear appears.
  const alert = <StatusLine {...status} />;

  const name = referralDisplayName(referral);
  return (
    <Panel title="Referral">
      {referral ? (
        <>
          <Row
            label="Referred by"
            value={name ? [name, known.referrerNumber].filter(Boolean).join(" · ") : "Recorded, but no referrer name is available for this record."}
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
            // Set before the save starts, so that the sheet names the chosen member while the
            // request runs.
            setPick(next);
            save(next);
          }}
          onClear={() => setPick(null)}
        />
        {busy ? <LoadingBlock what="the referral save" /> : null}
        {status ? <PinnedBar>{alert}</PinnedBar> : null}
      </FormSheet>
    </Panel>
  );
}
