/*
 * Lays out a member's record panel by panel and decides which of them may appear. Three things
 * steer that: whether the record is live, whether the server can be asked about this member, and
 * whether an answer is still on its way. The panels take their facts from the one `record` and do
 * not talk to each other; the two things they share, the visible phone number and the photo's
 * version, are held as state here. A sent photo comes back through `askForPhotoAnew`, which makes
 * the hero load it again.
 */
import { useState } from "react";
import type { ApiFailureKind } from "@/api/api-outcome";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import type { KeptState } from "@/data/outbox/outbox-item";
import { MemberInvitePanel } from "@/features/members/invitation/member-invite-panel";
import { MemberInvoicesPanel } from "@/features/members/invoices/member-invoices-panel";
import { MemberMeasurementsSection } from "@/features/members/measurements/member-measurements-section";
import { MemberWhatsappPanel } from "@/features/members/messages/member-whatsapp-panel";
import { MemberNotesSection } from "@/features/members/notes/member-notes-section";
import { MemberPassPanel } from "@/features/members/passes/member-pass-panel";
import { MemberPaymentsPanel } from "@/features/members/payments/member-payments-panel";
import { MembershipPeriods } from "@/features/members/periods/membership-periods";
import { forgetPhotoUrl } from "@/features/members/photos/load-photo-url";
import { MemberPhotoActions } from "@/features/members/photos/member-photo-actions";
import { MemberReferralPanel } from "@/features/members/referral/member-referral-panel";
import { RecentVisits } from "@/features/members/visits/recent-visits";
import { AccessApprovals } from "./access-approvals";
import { MemberActions } from "./member-actions";
import { MemberContact } from "./member-contact";
import { MemberHero } from "./member-hero";
import type { MemberPanelContext } from "./member-record";
import { MemberTimelinePanel } from "./member-timeline-panel";
import { MemberTodayPanel } from "./member-today-panel";
import { recordNotes } from "./record-notes";

type MemberPanelsProps = MemberPanelContext & {
  /** Why the record does not come from the server. */
  failure: ApiFailureKind | null;
  /** Of a member who was added on this phone. */
  kept: KeptState;
};

/** The whole record in its order. A panel whose facts are missing leaves itself out. */
export function MemberPanels({ failure, kept, ...access }: MemberPanelsProps) {
  // With `failure` and `kept` taken out, `access` is just a `MemberPanelContext` and can be spread
  // into the panels that want one.
  const { businessId, memberId, role, record, today } = access;
  // About a member who waits on this phone the server can neither be asked nor told anything: all that is done for them waits here too.
  const online = access.online && !isLocalOptimisticId(memberId);
  // `online` has to come after the spread, or the value in `access` would win. With
  // `access.online` true and a member who waits on this phone, the panels get false, while
  // `recordNotes` below is still given the unchanged `access.online`.
  const context = { ...access, online };
  const { member, branches, visits, periods, timezone, notes, payments, photoIds } = record;
  // Held here because `MemberContact` toggles it and `MemberActions` reads it too.
  const [isPhoneShown, setIsPhoneShown] = useState(true);
  const [photoVersion, setPhotoVersion] = useState(0);
  // Takes both steps: the kept URL is forgotten, and the new version reaches the avatar as its
  // `refreshKey`.
  const askForPhotoAnew = () => {
    forgetPhotoUrl({ businessId, memberId });
    // Counts from the latest state rather than from the value of this render, so two photos sent
    // from the same render still raise it from 0 to 2.
    setPhotoVersion((version) => version + 1);
  };
  // What only the server knows comes all at once: a panel on its way would move the buttons of others.
  const isAwaited = online && !record.isLive && !failure;
  // Online with a saved record and no failure, `isAwaited` is true: notes, measurements and saved
  // approvals all stay out. Once `failure` is set, those three appear from the copy, but invoices,
  // referral, invitation and WhatsApp still need a live record. Photo actions ask for `photoIds`
  // that are not null; an empty list is enough, so a member without photos keeps them.
  return (
    <>
      <MemberHero businessId={businessId} record={record} photoVersion={photoVersion} />
      <MemberContact
        member={member}
        notes={recordNotes({ memberId, online: access.online, isLive: record.isLive, failure, kept })}
        isPhoneShown={isPhoneShown}
        onTogglePhone={() => setIsPhoneShown(!isPhoneShown)}
      />
      <MemberActions {...context} isPhoneShown={isPhoneShown} />
      <MemberTodayPanel entitlement={record.entitlement} memberStatus={member.status} isAwaited={isAwaited} today={today} timezone={timezone} visits={visits} />
      <MembershipPeriods {...context} />
      <MemberPaymentsPanel businessId={businessId} payments={payments} accessDenied={record.paymentsDenied} />
      {record.isLive ? <MemberInvoicesPanel businessId={businessId} memberId={memberId} expected={periods.length} /> : null}
      {isAwaited ? null : (
        <>
          <MemberNotesSection businessId={businessId} memberId={memberId} role={role} branches={branches} online={online} known={notes} />
          <MemberMeasurementsSection
            businessId={businessId}
            memberId={memberId}
            memberStatus={member.status}
            online={online}
            access={record.measurementAccess}
            measurements={record.measurements}
          />
        </>
      )}
      <RecentVisits {...context} />
      {record.isLive || isAwaited ? null : <AccessApprovals approvals={record.approvals} />}
      <MemberTimelinePanel notes={notes} payments={payments} periods={periods} visits={visits} />
      <MemberPassPanel {...context} />
      {record.isLive ? (
        <>
          <MemberReferralPanel businessId={businessId} memberId={memberId} role={role} online={online} known={record.referral} />
          <MemberInvitePanel businessId={businessId} member={member} role={role} online={online} />
          <MemberWhatsappPanel businessId={businessId} memberId={member.id} role={role} online={online} consent={record.consent} />
        </>
      ) : null}
      {photoIds ? <MemberPhotoActions businessId={businessId} memberId={memberId} photoIds={photoIds} onSent={askForPhotoAnew} /> : null}
    </>
  );
}
