/*
 * Joins the contracts of the separate areas into one tree and derives from its type which refusal
 * reasons each procedure can give. The key in the tree, not the name of the imported constant,
 * forms the path that callers and RefusalOf use, so renaming a key changes both. The account
 * procedures are spread in at the top level, where a key equal to an earlier one would replace it.
 * ReasonIn collects the reasons below a node, At finds the node for a dotted path, and the
 * exported types combine the two with the common refusals.
 */
import type { ContractProcedure } from "@orpc/contract";
import { accountProcedures } from "@/contracts/account/account";
import { authContract } from "@/contracts/account/phone-sign-in";
import { accessGrantsContract } from "@/contracts/attendance/access-grants";
import { attendanceVisitsContract } from "@/contracts/attendance/attendance-visits";
import { gymDisplayContract } from "@/contracts/attendance/gym-display";
import { memberPassesContract } from "@/contracts/attendance/member-passes";
import { cashSessionsContract } from "@/contracts/cash/cash-sessions-contract";
import type { CommonRefusal } from "@/contracts/fields/refusals";
import { financeReportsContract } from "@/contracts/finance/finance-reports";
import { branchCheckinSettingsContract } from "@/contracts/gym/branch-checkin-settings";
import { branchesContract } from "@/contracts/gym/branches";
import { businessProfileContract } from "@/contracts/gym/business-profile";
import { gymSummaryContract } from "@/contracts/gym/gym-summary";
import { bodyMeasurementsContract, measurementPermissionsContract, memberMeasurementsContract } from "@/contracts/members/body-measurements";
import { memberNotesContract, memberVisibleNotes } from "@/contracts/members/member-notes";
import { memberPhotosContract } from "@/contracts/members/member-photos";
import { linkedMembers, membersContract } from "@/contracts/members/members";
import { membershipPeriodsContract } from "@/contracts/members/membership-periods";
import { membershipPlansContract, memberTrialSettingsContract } from "@/contracts/members/membership-plans";
import { announcementsContract } from "@/contracts/messages/announcements";
import { memberNotificationsContract } from "@/contracts/messages/member-notifications";
import { messageDraftsContract } from "@/contracts/messages/message-drafts";
import { staffNotificationsContract } from "@/contracts/messages/staff-notifications";
import { whatsappRemindersContract } from "@/contracts/messages/whatsapp-reminders";
import { platformContract } from "@/contracts/operator/platform";
import { publicContract } from "@/contracts/operator/recovery";
import { membershipInvoicesContract } from "@/contracts/payments/membership-invoices";
import { membershipPaymentFollowUpsContract } from "@/contracts/payments/membership-payment-follow-ups";
import { membershipPaymentsContract } from "@/contracts/payments/membership-payments-contract";
import { openingBalancesContract } from "@/contracts/payments/opening-balances";
import { paymentCollectionContract, receivingAccountsContract } from "@/contracts/payments/payment-collection";
import { razorpayConfigContract, razorpayPaymentsContract } from "@/contracts/payments/razorpay";
import { taxSettingsContract } from "@/contracts/payments/tax-settings";
import { supplierFinanceContract } from "@/contracts/suppliers/supplier-finance-contract";
import { staffSyncContract } from "@/contracts/sync/staff-sync";
import { financeCapabilitiesContract } from "@/contracts/team/finance-capabilities";
import { staffCapabilitiesContract } from "@/contracts/team/staff-capabilities";
import { teamStaffContract } from "@/contracts/team/team-staff";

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

/**
 * Taken from the value itself, so an entry added to the tree appears in the refusal types below
 * without a second declaration.
 */
export type Contract = typeof contract;

/**
 * Collects reasons by recursion. A procedure whose meta lists its refusals gives the union of that
 * list; any other node is mapped key by key, and indexing the result with keyof Node turns it into
 * one union. For { a: P, b: { c: Q } }, where P refuses "x" and "y" and Q refuses "z", the result
 * is "x" | "y" | "z". An empty object has no keys and gives never, which adds nothing to a union.
 * The readonly in the pattern is needed to match lists declared as const.
 */
type ReasonIn<Node> =
  Node extends ContractProcedure<infer _Input, infer _Output, infer _Errors, { refuses: readonly (infer Reason)[] }>
    ? Reason
    : { [Key in keyof Node]: ReasonIn<Node[Key]> }[keyof Node];

/** Why any of the procedures may refuse. */
export type ProcedureRefusal = ReasonIn<Contract> | CommonRefusal;

/**
 * Follows a dotted path one key at a time. "teamStaff.moveBranch" splits at the first dot into
 * "teamStaff" and "moveBranch"; the rest has no dot, so it indexes the node directly.
 * "memberNotes" takes that last step at once and gives the whole branch. The intersection with
 * keyof Node makes the indexing legal for any string. A path that names nothing gives never, so
 * RefusalOf then narrows to CommonRefusal alone and does not fail to compile; check the spelling
 * when a reason seems to be absent.
 */
type At<Node, Path extends string> = Path extends `${infer Key}.${infer Rest}` ? At<Node[Key & keyof Node], Rest> : Node[Path & keyof Node];

/** Why the procedure of this path may refuse, such as "teamStaff.moveBranch", or any below it, such as "memberNotes". */
export type RefusalOf<Path extends string> = ReasonIn<At<Contract, Path>> | CommonRefusal;
