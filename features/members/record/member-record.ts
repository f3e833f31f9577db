import type { InferOutput } from "valibot";
import type { attendanceEntitlementOutput } from "@/contracts/attendance/access-grants";
import type { memberPassListOutput } from "@/contracts/attendance/member-passes";
import type { bodyMeasurementEntryOutput } from "@/contracts/members/body-measurements";
import type { memberNoteOutput } from "@/contracts/members/member-notes";
import type { whatsappConsentOutput } from "@/contracts/messages/whatsapp-reminders";
import type { membershipInvoiceListRowOutput } from "@/contracts/payments/membership-invoices";
import type { membershipPaymentMemberHistoryOutput } from "@/contracts/payments/membership-payment-resolutions";
import type { LocalApproval, LocalBranch, LocalMember, LocalPeriod, LocalVisit } from "@/data/local/readers";
import type { VisitContext } from "@/features/attendance/day/attendance-rights";
import type { StaffRole } from "@/features/frame/role-rights";
import type { MeasurementAccess } from "@/features/members/measurements/measurement-access";
import type { MemberReferral } from "@/features/members/referral/read-referral";

export type MemberNote = InferOutput<typeof memberNoteOutput>;
export type MemberInvoice = InferOutput<typeof membershipInvoiceListRowOutput>;
export type MemberPaymentPage = InferOutput<typeof membershipPaymentMemberHistoryOutput>;
export type MemberPassPage = InferOutput<typeof memberPassListOutput>;
export type MemberEntitlement = InferOutput<typeof attendanceEntitlementOutput>;
export type MemberMeasurement = InferOutput<typeof bodyMeasurementEntryOutput>;
export type WhatsappConsent = InferOutput<typeof whatsappConsentOutput>;

/** Everything about one member, by the server or by the copy on this phone. Null: not known, because that read failed or was not made. */
export type MemberRecord = {
  member: LocalMember;
  branches: readonly Pick<LocalBranch, "id" | "name">[];
  /** The one that started last comes first. */
  periods: readonly LocalPeriod[];
  /** The newest first, at most 10. */
  visits: readonly LocalVisit[];
  /** The gym's. One that this phone does not know counts as UTC. */
  timezone: string;
} & (LiveFacts | SavedFacts);

type LiveFacts = {
  isLive: true;
  context: VisitContext;
  /** Of the panels whose read got no answer. */
  unanswered: readonly PanelRead[];
} & ServerFacts;

/** Gives what one panel shows; fails without an answer. */
export type PanelRead = () => Promise<Partial<ServerFacts>>;

/** `assignmentId` is the staff assignment for which the copy was made. */
type SavedFacts = { isLive: false; context: null; approvals: readonly LocalApproval[]; assignmentId: string | null } & ServerFacts;

/** What only the server knows; the copy on this phone leaves it null. */
export type ServerFacts = {
  notes: readonly MemberNote[] | null;
  payments: MemberPaymentPage | null;
  paymentsDenied: boolean;
  passes: MemberPassPage | null;
  entitlement: MemberEntitlement | null;
  measurementAccess: MeasurementAccess | null;
  measurements: readonly MemberMeasurement[] | null;
  referral: MemberReferral | null;
  /** Whether the member wants offers. */
  consent: WhatsappConsent | null;
  photoIds: readonly string[] | null;
};

export const NO_SERVER_FACTS: ServerFacts = {
  notes: null,
  payments: null,
  paymentsDenied: false,
  passes: null,
  entitlement: null,
  measurementAccess: null,
  measurements: null,
  referral: null,
  consent: null,
  photoIds: null,
};

/** As it is shown. */
export type ShownRecord = MemberRecord & {
  /** The visits, and what the server has refused: whoever missed it would enter it again. */
  listedVisits: readonly LocalVisit[];
};

/** What the record's panels are given. After a save it is read again by itself; what the answer says of it goes through `OpenRecord`. */
export type MemberPanelContext = {
  accountId: string;
  businessId: string;
  /** As the link names it; "local:…" for a member who waits on this phone to be sent. */
  memberId: string;
  /** Null while it is not known. */
  role: StaffRole | null;
  /** False when nobody could ask the server who is signed in: the copy on this phone then stands in for it. */
  online: boolean;
  record: ShownRecord;
  /** The gym's business date. */
  today: string;
};
