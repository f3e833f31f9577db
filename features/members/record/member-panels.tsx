import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { MemberInvitePanel } from "@/features/members/invitation/member-invite-panel";
import { MemberInvoicesPanel } from "@/features/members/invoices/member-invoices-panel";
import { MemberPeriodInvoiceSection } from "@/features/members/invoices/member-period-invoice-section";
import { MemberWhatsappPanel } from "@/features/members/messages/member-whatsapp-panel";
import { MemberNotesSection } from "@/features/members/notes/member-notes-section";
import { MemberPeriodIssuePanel } from "@/features/members/periods/member-period-issue-panel";
import { MemberPhotoActions } from "@/features/members/photos/member-photo-actions";
import { MemberReferralPanel } from "@/features/members/referral/member-referral-panel";
import { Panel } from "@/ui/blocks/panel";
import type { MemberPanelContext } from "./member-record";
import { RecentVisits } from "./recent-visits";

/** Everything below the actions, in its order. */
export function MemberPanels({ onPhotoChanged, ...context }: MemberPanelContext & { onPhotoChanged: () => void }) {
  const { accountId, businessId, memberId, role, online, record, onChanged } = context;
  const { member, branches, periods, isLive, invoices, invoicesDenied, photoCount } = record;
  const isKnownToServer = isLive && !isLocalOptimisticId(memberId);
  return (
    <>
      <Panel title="Membership periods">
        <MemberPeriodIssuePanel businessId={businessId} memberId={memberId} memberStatus={member.status} role={role} onRecorded={onChanged} />
        {isLive ? (
          <MemberPeriodInvoiceSection
            accountId={accountId}
            businessId={businessId}
            memberStatus={member.status}
            role={role}
            periods={periods}
            initialInvoices={invoices}
            registerAccessDenied={invoicesDenied}
            onChanged={onChanged}
          />
        ) : null}
      </Panel>
      <MemberInvoicesPanel invoices={invoices} unavailable={invoicesDenied} />
      <MemberNotesSection businessId={businessId} memberId={memberId} role={role} branches={branches} online={online} onChanged={onChanged} />
      <RecentVisits accountId={accountId} businessId={businessId} record={record} online={online} onChanged={onChanged} />
      {isLive ? <MemberReferralPanel businessId={businessId} memberId={memberId} online={online} /> : null}
      {isKnownToServer ? (
        <>
          <MemberInvitePanel businessId={businessId} member={member} online={online} />
          <MemberWhatsappPanel businessId={businessId} memberId={member.id} online={online} />
        </>
      ) : null}
      {photoCount === null ? null : (
        <MemberPhotoActions
          businessId={businessId}
          memberId={memberId}
          hasPhoto={photoCount > 0}
          onChanged={() => {
            onPhotoChanged();
            onChanged();
          }}
        />
      )}
    </>
  );
}
