import { accessGrantsContract } from "./access-grants";
import { accountProcedures } from "./account";
import { announcementsContract } from "./announcements";
import { attendanceVisitsContract } from "./attendance-visits";
import { bodyMeasurementsContract, measurementPermissionsContract, memberMeasurementsContract } from "./body-measurements";
import { branchCheckinSettingsContract } from "./branch-checkin-settings";
import { branchesContract } from "./branches";
import { businessProfileContract } from "./business-profile";
import { cashSessionsContract } from "./cash-sessions-contract";
import { financeCapabilitiesContract } from "./finance-capabilities";
import { financeReportsContract } from "./finance-reports";
import { gymDisplayContract } from "./gym-display";
import { gymSummaryContract } from "./gym-summary";
import { memberNotesContract, memberVisibleNotes } from "./member-notes";
import { memberNotificationsContract } from "./member-notifications";
import { memberPassesContract } from "./member-passes";
import { memberPhotosContract } from "./member-photos";
import { linkedMembers, membersContract } from "./members";
import { membershipInvoicesContract } from "./membership-invoices";
import { membershipPaymentFollowUpsContract } from "./membership-payment-follow-ups";
import { membershipPaymentsContract } from "./membership-payments-contract";
import { membershipPeriodsContract } from "./membership-periods";
import { membershipPlansContract, memberTrialSettingsContract } from "./membership-plans";
import { messageDraftsContract } from "./message-drafts";
import { openingBalancesContract } from "./opening-balances";
import { paymentCollectionContract, receivingAccountsContract } from "./payment-collection";
import { authContract } from "./phone-sign-in";
import { platformContract } from "./platform";
import { razorpayConfigContract, razorpayPaymentsContract } from "./razorpay";
import { publicContract } from "./recovery";
import { staffCapabilitiesContract } from "./staff-capabilities";
import { staffNotificationsContract } from "./staff-notifications";
import { staffSyncContract } from "./staff-sync";
import { supplierFinanceContract } from "./supplier-finance-contract";
import { taxSettingsContract } from "./tax-settings";
import { teamStaffContract } from "./team-staff";
import { whatsappRemindersContract } from "./whatsapp-reminders";

/** Every procedure that the server offers, named by its path in this tree. The application never loads it at run time. */
export const contract = {
  public: publicContract,
  auth: authContract,
  memberPhotos: memberPhotosContract,
  branches: branchesContract,
  branchCheckinSettings: branchCheckinSettingsContract,
  businessProfile: businessProfileContract,
  cashSessions: cashSessionsContract,
  members: membersContract,
  accessGrants: accessGrantsContract,
  memberPasses: memberPassesContract,
  memberNotes: memberNotesContract,
  messageDrafts: messageDraftsContract,
  memberTrialSettings: memberTrialSettingsContract,
  bodyMeasurements: bodyMeasurementsContract,
  measurementPermissions: measurementPermissionsContract,
  memberMeasurements: memberMeasurementsContract,
  membershipPeriods: membershipPeriodsContract,
  membershipPlans: membershipPlansContract,
  financeReports: financeReportsContract,
  membershipInvoices: membershipInvoicesContract,
  membershipPayments: membershipPaymentsContract,
  membershipPaymentFollowUps: membershipPaymentFollowUpsContract,
  financeCapabilities: financeCapabilitiesContract,
  staffCapabilities: staffCapabilitiesContract,
  teamStaff: teamStaffContract,
  razorpayConfig: razorpayConfigContract,
  razorpayPayments: razorpayPaymentsContract,
  openingBalances: openingBalancesContract,
  supplierFinance: supplierFinanceContract,
  taxSettings: taxSettingsContract,
  paymentCollection: paymentCollectionContract,
  receivingAccounts: receivingAccountsContract,
  attendanceVisits: attendanceVisitsContract,
  gymDisplay: gymDisplayContract,
  gymSummary: gymSummaryContract,
  linkedMembers,
  memberVisibleNotes,
  announcements: announcementsContract,
  memberNotifications: memberNotificationsContract,
  staffNotifications: staffNotificationsContract,
  staffSync: staffSyncContract,
  whatsappReminders: whatsappRemindersContract,
  ...accountProcedures,
  platform: platformContract,
};

export type Contract = typeof contract;
