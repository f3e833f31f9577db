import { accessGrantsFamily } from "./families/access-grants";
import { me, onboarding, onboardingOwner } from "./families/account";
import { announcementsFamily } from "./families/announcements";
import { attendanceVisitsFamily } from "./families/attendance-visits";
import { bodyMeasurementsFamily, measurementPermissionsFamily } from "./families/body-measurements";
import { branchCheckinSettingsFamily } from "./families/branch-checkin-settings";
import { branchesFamily } from "./families/branches";
import { businessProfileFamily } from "./families/business-profile";
import { cashSessionsFamily } from "./families/cash-sessions";
import { financeCapabilitiesFamily } from "./families/finance-capabilities";
import { financeReportsFamily } from "./families/finance-reports";
import { gymDisplayFamily } from "./families/gym-display";
import { gymSummaryFamily } from "./families/gym-summary";
import { memberNotesFamily } from "./families/member-notes";
import { memberPassesFamily } from "./families/member-passes";
import { memberPhotosFamily } from "./families/member-photos";
import { membersFamily } from "./families/members";
import { membershipInvoicesFamily } from "./families/membership-invoices";
import { membershipPaymentFollowUpsFamily } from "./families/membership-payment-follow-ups";
import { membershipPaymentsFamily } from "./families/membership-payments";
import { membershipPeriodsFamily } from "./families/membership-periods";
import { membershipPlansFamily, memberTrialSettingsFamily } from "./families/membership-plans";
import { messageDraftsFamily } from "./families/message-drafts";
import { openingBalancesFamily } from "./families/opening-balances";
import { paymentCollectionFamily, receivingAccountsFamily } from "./families/payment-collection";
import { razorpayConfigFamily, razorpayPaymentsFamily } from "./families/razorpay";
import { staffCapabilitiesFamily } from "./families/staff-capabilities";
import { staffNotificationsFamily } from "./families/staff-notifications";
import { staffSyncFamily } from "./families/staff-sync";
import { supplierFinanceFamily } from "./families/supplier-finance";
import { taxSettingsFamily } from "./families/tax-settings";
import { teamStaffFamily } from "./families/team-staff";
import { whatsappRemindersFamily } from "./families/whatsapp-reminders";

/** Every family of procedures that the server answers; a family's seeds run in this order. */
export const families = [
  me,
  onboarding,
  onboardingOwner,
  accessGrantsFamily,
  announcementsFamily,
  attendanceVisitsFamily,
  bodyMeasurementsFamily,
  measurementPermissionsFamily,
  branchCheckinSettingsFamily,
  branchesFamily,
  businessProfileFamily,
  cashSessionsFamily,
  financeCapabilitiesFamily,
  financeReportsFamily,
  gymDisplayFamily,
  gymSummaryFamily,
  memberNotesFamily,
  memberPassesFamily,
  memberPhotosFamily,
  membersFamily,
  membershipInvoicesFamily,
  membershipPaymentFollowUpsFamily,
  membershipPaymentsFamily,
  membershipPeriodsFamily,
  membershipPlansFamily,
  memberTrialSettingsFamily,
  messageDraftsFamily,
  openingBalancesFamily,
  paymentCollectionFamily,
  receivingAccountsFamily,
  razorpayConfigFamily,
  razorpayPaymentsFamily,
  staffCapabilitiesFamily,
  staffNotificationsFamily,
  staffSyncFamily,
  supplierFinanceFamily,
  taxSettingsFamily,
  teamStaffFamily,
  whatsappRemindersFamily,
] as const;
