import { me, onboarding, onboardingOwner } from "@/server/account/account";
import { accessGrantsFamily } from "@/server/attendance/access-grants";
import { attendanceVisitsFamily } from "@/server/attendance/attendance-visits";
import { gymDisplayFamily } from "@/server/attendance/gym-display";
import { memberPassesFamily } from "@/server/attendance/member-passes";
import { cashSessionsFamily } from "@/server/cash/cash-sessions";
import { financeReportsFamily } from "@/server/finance/finance-reports";
import { branchCheckinSettingsFamily } from "@/server/gym/branch-checkin-settings";
import { branchesFamily } from "@/server/gym/branches";
import { businessProfileFamily } from "@/server/gym/business-profile";
import { gymSummaryFamily } from "@/server/gym/gym-summary";
import { bodyMeasurementsFamily, measurementPermissionsFamily } from "@/server/members/body-measurements";
import { memberNotesFamily } from "@/server/members/member-notes";
import { memberPhotosFamily } from "@/server/members/member-photos";
import { membersFamily } from "@/server/members/members";
import { membershipPeriodsFamily } from "@/server/members/membership-periods";
import { membershipPlansFamily, memberTrialSettingsFamily } from "@/server/members/membership-plans";
import { announcementsFamily } from "@/server/messages/announcements";
import { messageDraftsFamily } from "@/server/messages/message-drafts";
import { staffNotificationsFamily } from "@/server/messages/staff-notifications";
import { whatsappRemindersFamily } from "@/server/messages/whatsapp-reminders";
import { membershipInvoicesFamily } from "@/server/payments/membership-invoices";
import { membershipPaymentFollowUpsFamily } from "@/server/payments/membership-payment-follow-ups";
import { membershipPaymentsFamily } from "@/server/payments/membership-payments";
import { openingBalancesFamily } from "@/server/payments/opening-balances";
import { paymentCollectionFamily, receivingAccountsFamily } from "@/server/payments/payment-collection";
import { razorpayConfigFamily, razorpayPaymentsFamily } from "@/server/payments/razorpay";
import { taxSettingsFamily } from "@/server/payments/tax-settings";
import { supplierFinanceFamily } from "@/server/suppliers/supplier-finance";
import { staffSyncFamily } from "@/server/sync/staff-sync";
import { financeCapabilitiesFamily } from "@/server/team/finance-capabilities";
import { staffCapabilitiesFamily } from "@/server/team/staff-capabilities";
import { teamStaffFamily } from "@/server/team/team-staff";

/** Every family of procedures that the server answers. */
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
