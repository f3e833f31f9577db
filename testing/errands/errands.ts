/*
 * Ties the name of a call to the errand that may make it, and runs an errand by that name.
 * runErrand builds a worker from the caller's context, number and seed, hands it to the errand,
 * and treats NothingToDo as an ordinary end. settleErrands builds a worker in the same way but
 * passes it to retryAll, for saves whose outcome stayed open. Several names may lead to one
 * errand, as the handover calls do, so a name says what an errand might call and not what it will
 * call.
 */
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { SeededRandom } from "@/server/calls/seeded-random";
import * as announcements from "./announcements";
import * as branches from "./branches";
import * as cash from "./cash";
import * as deposits from "./deposits";
import { type Errand, NothingToDo, type Worker } from "./errand";
import * as invoices from "./invoices";
import * as memberRecord from "./member-record";
import * as members from "./members";
import { retryAll } from "./money-form";
import * as onlinePayments from "./online-payments";
import * as paymentReport from "./payment-report";
import * as plans from "./plans";
import * as receivables from "./receivables";
import * as settings from "./settings";
import * as supplierMoney from "./supplier-money";
import * as suppliers from "./suppliers";
import * as team from "./team";
import * as visits from "./visits";

/** Each under a call that it may make, a procedure or another path: these are the ones that go wrong. */
const ERRANDS = {
  "cashSessions.open": cash.openDrawer,
  "cashSessions.movementRecord": cash.moveCash,
  "cashSessions.changeRecord": cash.changeClosedDrawer,
  "cashSessions.countStart": cash.startCount,
  "cashSessions.countComplete": cash.completeCount,
  "cashSessions.countAbandon": cash.abandonCount,
  "cashSessions.handoverStart": cash.startHandover,
  "cashSessions.handoverAcknowledge": cash.settleHandover,
  "cashSessions.handoverApprove": cash.settleHandover,
  "cashSessions.handoverFinalize": cash.settleHandover,
  "cashSessions.handoverCancel": cash.settleHandover,
  "cashSessions.movementCorrect": cash.correctMovement,
  "cashSessions.depositVerify": deposits.verifyDeposit,
  "cashSessions.depositCorrect": deposits.correctDeposit,
  "cashSessions.depositDiscrepancy": deposits.loseDeposit,
  "cashSessions.depositDiscrepancyReclassify": deposits.findLostDeposit,
  "cashSessions.depositDiscrepancyReclassifyApprove": deposits.approveFoundDeposit,
  "cashSessions.depositDiscrepancyReclassifyReject": deposits.rejectFoundDeposit,
  "membershipPayments.report": paymentReport.reportPayment,
  "membershipPayments.confirm": receivables.confirmPayment,
  "membershipPayments.resolve": receivables.resolveReport,
  "membershipPaymentFollowUps.add": receivables.followUpReport,
  "membershipInvoices.issue": invoices.issueInvoice,
  "membershipInvoices.void": invoices.voidInvoice,
  "membershipInvoices.replace": invoices.replaceInvoice,
  "membershipInvoices.list": invoices.billPeriod,
  "razorpayPayments.captures.allocate": receivables.allocateCapture,
  "openingBalances.create": receivables.recordBalance,
  "openingBalances.correct": receivables.correctBalance,
  "supplierFinance.suppliers.create": suppliers.registerSupplier,
  "supplierFinance.bills.create": suppliers.recordBill,
  "supplierFinance.bills.enterAmount": suppliers.enterBilledAmount,
  "supplierFinance.bills.adjust": suppliers.adjustBill,
  "supplierFinance.bills.dispute": suppliers.disputeBill,
  "supplierFinance.bills.resolveDispute": suppliers.resolveDispute,
  "supplierFinance.payouts.record": supplierMoney.payOut,
  "supplierFinance.credits.apply": supplierMoney.applyCredit,
  "supplierFinance.credits.writeOff": supplierMoney.writeOffCredit,
  "supplierFinance.credits.verifyReturn": supplierMoney.takeBackCredit,
  "supplierFinance.claims.create": supplierMoney.claimExpense,
  "supplierFinance.claims.reimburse": supplierMoney.reimburseClaim,
  "membershipPeriods.create": members.issuePeriod,
  "memberNotes.create": members.writeNote,
  "memberNotes.revise": members.reviseNote,
  "memberNotes.retract": members.retractNote,
  "memberPasses.issue": members.changePass,
  "memberPasses.revoke": members.changePass,
  "members.update": memberRecord.editContact,
  "members.changeHomeBranch": memberRecord.changeHomeBranch,
  "members.archive": memberRecord.archiveOrRestore,
  "members.restore": memberRecord.archiveOrRestore,
  "members.setReferral": memberRecord.changeReferrer,
  "members.sendInvitation": memberRecord.inviteMember,
  "bodyMeasurements.create": memberRecord.recordMeasurement,
  "bodyMeasurements.correct": memberRecord.correctMeasurement,
  "attendanceVisits.correct": visits.correctVisit,
  "announcements.send": announcements.announce,
  "announcements.cancel": announcements.cancelAnnouncement,
  "membershipPlans.save": plans.savePlan,
  "membershipPlans.list": plans.switchOffer,
  "membershipPlans.setBranchPlans": plans.switchBranchPlans,
  "businessProfile.updateName": settings.renameGym,
  "businessProfile.updateTimezone": settings.changeTimezone,
  "whatsappReminders.updateSettings": settings.setReminders,
  "taxSettings.update": settings.registerForTax,
  "taxSettings.upsertRate": settings.saveTaxRate,
  "razorpayConfig.save": onlinePayments.saveCredentials,
  "razorpayConfig.setEnabled": onlinePayments.switchReceipts,
  "razorpayConfig.rotateWebhookToken": onlinePayments.changeWebhookAddress,
  "razorpayConfig.remove": onlinePayments.removeCredentials,
  "paymentCollection.update": settings.switchPaymentWay,
  "receivingAccounts.update": settings.saveReceivingAccount,
  "branchCheckinSettings.set": settings.setCheckinMode,
  "branchCheckinSettings.applyAll": settings.setAllCheckinModes,
  "memberTrialSettings.set": settings.switchTrials,
  "businesses/GYM/owner-requests": settings.askSupport,
  "branches.create": branches.addBranch,
  "branches.rename": branches.renameBranch,
  "branches.deactivate": branches.closeOrOpenBranch,
  "branches.reactivate": branches.closeOrOpenBranch,
  "branches.moveMembers": branches.emptyBranch,
  "staffCapabilities.grant": team.changeRight,
  "announcements.setPermission": team.allowAnnouncements,
  "measurementPermissions.set": team.allowMeasurements,
  "teamStaff.moveBranch": team.moveStaff,
  "teamStaff.endAssignment": team.endAccess,
  "businesses/GYM/invitations": team.inviteStaff,
} satisfies Record<string, Errand>;

/**
 * Because the map is checked with satisfies and not annotated, its keys stay literal here. An
 * annotation as Record<string, Errand> would widen this type to string, and a misspelt name would
 * compile.
 */
export type ErrandName = keyof typeof ERRANDS;
/**
 * Object.keys is typed as string[], hence the cast. The names come in the order of the map, so
 * moving an entry changes what a given index stands for.
 */
export const ERRAND_NAMES = Object.keys(ERRANDS) as ErrandName[];

/**
 * What a caller has to supply. The number must differ between errands, since the mark and the
 * amount are made from it; the seed decides the random choices.
 */
type Sent = Pick<Worker, "context" | "notebook" | "meanwhile"> & { number: number; seed: number };

/**
 * Resolves both when the errand was carried out and when there was nothing to do, so a caller
 * cannot tell these apart from the result. What was saved is told through the notebook.
 */
export async function runErrand(name: ErrandName, sent: Sent): Promise<void> {
  // The worker is built before the catch is attached, so a failure in workerOf rejects the run
  // whatever its class.
  await ERRANDS[name](workerOf(sent)).catch((failure) => {
    // Anything else is a real failure of the errand and has to reach the caller.
    if (!(failure instanceof NothingToDo)) throw failure;
  });
}

/** Staff see to everything that they were not sure of. */
export async function settleErrands(sent: Sent): Promise<void> {
  // This worker starts its random sequence afresh from the seed and does not continue that of an
  // earlier run. NothingToDo is not caught here, unlike in runErrand.
  await retryAll(workerOf(sent));
}

/**
 * Takes number and seed out and passes the rest on as it is. Number 7 gives the mark "Errand 7"
 * and the amount "107.07"; number 123 gives "Errand 123" and "223.23". The cents repeat after a
 * hundred errands, but the part before the point still differs, so different whole numbers from
 * zero up do not share an amount.
 */
function workerOf({ number, seed, ...sent }: Sent): Worker {
  const api = requireBusinessApi(sent.context.businessId);
  return {
    ...sent,
    random: new SeededRandom(seed),
    mark: `Errand ${number}`,
    amount: `${100 + number}.${String(number % 100).padStart(2, "0")}`,
    // Reads go straight to the api of the business and not through a form's hook.
    read: (ask) =>
      ask(api).catch(() => {
        // A rejected read counts as a screen that did not load: the errand ends quietly in
        // runErrand, and the original failure is dropped.
        throw new NothingToDo();
      }),
  };
}
