/*
 * Gives a trial the calls with which it works the application's data layer. `Desk` opens a gym
 * with `openGym` and then passes the same scope to every save, sync cycle and read. `save` hands
 * each kind of save to a function of its own, which tries the server, falls back on the outbox,
 * and reduces the outcome to one word of `Told`. Loading the module already has effects: it starts
 * sync and begins to collect sync events. `readCopy` and `workInStore` go to the phone's database
 * directly, for checks that no screen makes.
 */
import { staffApi } from "@/api/staff-api";
import { withEngineDb } from "@/data/local/engine-db";
import { type LocalVisit, withScopeReader } from "@/data/local/readers";
import { ENTITY_TABLES } from "@/data/local/schema";
import { readDbKeyHex, type Scope } from "@/data/local/scopes/scope-store";
import { confirmOnlineSessionAccount } from "@/data/local/scopes/scope-wipes";
import { asPullStore, openStaffDb, type PullStore } from "@/data/local/staff-db";
import { addSyncListener, markEngineSignedIn, type SyncStatusEvent, setActiveScope, whenSyncEnded } from "@/data/local/sync/sync-state";
import { keepAnswer } from "@/data/outbox/keep-answer";
import { buildCheckInEnqueue } from "@/data/outbox/kinds/check-in";
import { buildMissedVisitEnqueue } from "@/data/outbox/kinds/missed-visit";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { readLocalAssignmentId } from "@/data/outbox/offline-save-rights";
import { startSync } from "@/data/outbox/start-sync";
import { keepOnPhone, type SentOrKept, sendOrKeep } from "@/data/saves/send-or-keep";
import { classifyCheckOutFailure, isAmbiguousCheckOutFailure } from "@/features/attendance/check-out/check-out-failure";
import { checkOutOf } from "@/features/attendance/check-out/keep-check-out";
import { classifyMissedVisitFailure } from "@/features/attendance/missed-visit/missed-visit-attempt";
import { memberCreateFailureCopy } from "@/features/front-desk/add-member/create-rules";
import { saveNewMember } from "@/features/front-desk/add-member/save-new-member";
import { refusalKind } from "@/features/front-desk/check-in/failure-kind";
import { startPaymentAttempt } from "@/features/front-desk/payment/payment-submission";
import { sendPaymentReport } from "@/features/front-desk/payment/send-payment-report";
import { joinVisits, SHOWN_VISITS } from "@/features/members/record/join-visits";
import { readSavedRecord } from "@/features/members/record/read-saved-record";
import { runSyncCycle } from "@/features/shell/sync/sync-cycle";

// Runs as the module loads, so sync is set up before a caller can reach any function here.
startSync();

export { searchLocalMembers } from "@/data/local/read-members";
export { markBindingUnconfirmed } from "@/data/local/scopes/session-account";
/**
 * What the screens of the application do with its data layer, without the screens. Each save goes live first and into the
 * outbox only when nobody can tell what became of it.
 */
export {
  discardOutboxEntry,
  readKeptState,
  readOutboxCountsForScope,
  readOutboxForScope,
  retryOutboxEntry,
  triggerOutboxReplay,
} from "@/data/outbox/outbox-db";
export { ERRAND_NAMES, runErrand, settleErrands } from "@/testing/errands/errands";
export { staffApi };

/**
 * Grows as long as the program runs and is not emptied here; who wants the events from some moment
 * on has to remember the length at that moment.
 */
export const syncEvents: SyncStatusEvent[] = [];
addSyncListener((event) => syncEvents.push(event));

/** Opens a gym on this phone, with a server or without; a phone that never saw one needs it. */
export async function openGym(scope: Scope): Promise<void> {
  // Every failure of this request counts as having no account, whether the server is out of reach
  // or refuses. The gym then opens without the account being confirmed.
  const account = await staffApi!.base.me().catch(() => null);
  if (account) await confirmOnlineSessionAccount(account.account.id);
  markEngineSignedIn(scope);
  await setActiveScope(scope);
}

export async function syncCycle(scope: Scope): Promise<void> {
  await runSyncCycle(scope);
  // Waits for the end of the scope's sync as well, so that a caller who compares right afterwards
  // does not read in the middle of one.
  await whenSyncEnded(scope);
}

export { whenSyncEnded };

/**
 * A `memberId` may be one that only this phone knows, of a member who still waits in the outbox. A
 * new kind needs its own case in `save`, which has no default.
 */
export type DeskSave =
  | { kind: "checkIn"; memberId: string; branchId: string }
  | { kind: "checkOut"; memberId: string; visitId: string }
  | { kind: "missedVisit"; memberId: string; branchId: string; arrivedAt: string; reason: string }
  | { kind: "addMember"; displayName: string }
  | { kind: "cashReport"; memberId: string; branchId: string; amountMinor: number };

/**
 * What staff are told:
 * - recorded: the server has it
 * - kept: it waits on this phone
 * - refused: nothing was saved
 * - unclear: it may have been saved, and only the same request may follow
 */
export type Told = "recorded" | "kept" | "refused" | "unclear";

/**
 * The `key` names the request. It goes with the live attempt and with the outbox entry alike, so
 * that a save which arrives both ways can be known as one. After "unclear", call again with the
 * same key and the same values.
 */
export function save(scope: Scope, key: string, wanted: DeskSave): Promise<Told> {
  switch (wanted.kind) {
    case "addMember":
      return addMember(scope, key, wanted.displayName);
    case "cashReport":
      return reportCash(scope, key, wanted);
    case "checkIn":
      return checkIn(scope, key, wanted);
    case "missedVisit":
      return recordMissedVisit(scope, key, wanted);
    case "checkOut":
      return checkOut(scope, key, wanted);
  }
}

async function addMember(scope: Scope, key: string, displayName: string): Promise<Told> {
  const outcome = await saveNewMember({ ...scope, key, input: { displayName }, referrerId: null });
  // A saved member may still be only on the phone: an optimistic id shows that the server has not
  // given one yet.
  if (outcome.kind === "saved") return isLocalOptimisticId(outcome.memberId) ? "kept" : "recorded";
  // The failure can only be told by its message. Comparing with the constant keeps this right when
  // the wording changes; any other message means that nothing was saved.
  return outcome.message === memberCreateFailureCopy.notQueued ? "unclear" : "refused";
}

type Save<Kind> = Extract<DeskSave, { kind: Kind }>;

async function reportCash(scope: Scope, key: string, { memberId, branchId: receivingBranchId, amountMinor }: Save<"cashReport">): Promise<Told> {
  // The amount is in paise: 10,000,001 stands for 100,000.01 rupees. The same object goes into the
  // request and into the details beside it, so the two cannot differ.
  const money = { amountMinor, currency: "INR", method: "cash" };
  const input = { ...money, memberId, receivingBranchId, reportedMoneyAt: null, reportedExternalReference: null };
  const sent = await sendPaymentReport(scope, startPaymentAttempt(key, input, { ...money, memberLabel: "", branchName: "" }));
  if (sent.status === "failed") return sent.kept ? "unclear" : "refused";
  return sent.status === "queued" ? "kept" : "recorded";
}

async function checkIn(scope: Scope, key: string, { memberId, branchId }: Save<"checkIn">): Promise<Told> {
  const visit = { memberId, branchId, expectedAssignmentId: await readAssignmentId(scope) };
  // Taken before the live attempt, so a check-in that is kept after a long time-out bears the time
  // of the arrival and not that of giving up. Tried at 09:00:00 and given up at 09:00:15, it is
  // kept with 09:00:00.
  const occurredAt = new Date().toISOString();
  // `live` is null for a member whom only this phone knows: the server has no record under that
  // id, so keeping is all that remains.
  const sent = await sendOrKeep({
    live: isLocalOptimisticId(memberId) ? null : () => visitsOf(scope).record({ ...visit, requestKey: key }),
    classify: refusalKind,
    keep: () => keepOnPhone(scope, buildCheckInEnqueue({ ...visit, key, occurredAt }), branchId),
  });
  // Not awaited: the server has the visit, so staff need not wait until the phone has stored the
  // answer. A read of the copy straight afterwards may therefore miss the visit, and `Desk` syncs
  // before it looks for one.
  if (sent.kind === "saved") void keepAnswer(scope, "visits", sent.answer);
  return toldOf(sent);
}

/**
 * `kind` is taken off here, so that `arrival` holds just the fields that belong in the request.
 */
async function recordMissedVisit(scope: Scope, key: string, { kind, ...arrival }: Save<"missedVisit">): Promise<Told> {
  const visit = { ...arrival, expectedAssignmentId: await readAssignmentId(scope) };
  return toldOf(
    await sendOrKeep({
      live: isLocalOptimisticId(visit.memberId) ? null : () => visitsOf(scope).recordRetrospective({ ...visit, requestKey: key }),
      classify: (error) => {
        const failure = classifyMissedVisitFailure(error);
        // "unavailable" is no refusal by the server. Null says so, which leaves the way to the
        // outbox open, while any other failure ends as "refused".
        return failure === "unavailable" ? null : failure;
      },
      keep: () => keepOnPhone(scope, buildMissedVisitEnqueue({ key, ...visit }), visit.branchId),
    }),
  );
}

/**
 * Goes live and offline in two separate steps, both with the same visit and request key. Only a
 * failure that leaves the outcome open leads on to the second step.
 */
async function checkOut(scope: Scope, requestKey: string, { memberId, visitId }: Save<"checkOut">): Promise<Told> {
  const { onCheckOut, onOfflineSave } = checkOutOf({ ...scope, memberId, visit: { id: visitId, branchId: "" } });
  try {
    await onCheckOut({ visitId, requestKey });
    return "recorded";
  } catch (error) {
    const kind = classifyCheckOutFailure(error);
    // A clear refusal ends here. Keeping it would send the server again what it has already turned
    // down.
    if (!isAmbiguousCheckOutFailure(kind)) return "refused";
  }
  // If the phone cannot keep it either, the answer is "unclear" and not "refused", because the
  // live attempt may have reached the server.
  return onOfflineSave({ visitId, requestKey }).then(
    () => "kept",
    () => "unclear",
  );
}

function toldOf(sent: SentOrKept<unknown, unknown>): Told {
  if (sent.kind === "saved") return "recorded";
  if (sent.kind === "failed") return "refused";
  // Neither saved nor refused, so it was to be kept. If it could not be queued, nobody can tell
  // what became of it.
  return sent.kept.kind === "queued" ? "kept" : "unclear";
}

const visitsOf = ({ businessId }: Scope) => staffApi!.forBusiness(businessId).attendanceVisits;

async function readAssignmentId({ accountId, businessId }: Scope): Promise<string> {
  return (await withScopeReader(accountId, businessId, readLocalAssignmentId)) ?? "";
}

/** The visits on a member's record, without the server and with it. */
export async function readRecordVisits(scope: Scope, memberId: string): Promise<(readonly LocalVisit[])[]> {
  // The first list is what the phone has saved, empty when it has no record of the member. The
  // second, joined with the server's visits, is missing for a member whom only this phone knows,
  // as the server cannot be asked about that id.
  const saved = (await readSavedRecord(scope.accountId, scope.businessId, memberId))?.record?.visits ?? [];
  if (isLocalOptimisticId(memberId)) return [saved];
  const { visits } = await visitsOf(scope).list({ memberId, limit: SHOWN_VISITS });
  return [saved, joinVisits(visits, saved)];
}

/** What the application itself never does from outside its data layer. */
export async function workInStore<Result>(scope: Scope, work: (store: PullStore) => Promise<Result>): Promise<Result> {
  const { accountId, businessId } = scope;
  // The key is stored for each account and gym. Without one the work is not begun, and the caller
  // gets an error instead of an empty result.
  const keyHex = await readDbKeyHex(accountId, businessId);
  if (!keyHex) throw new Error("The phone has no copy of the gym.");
  const open = () => openStaffDb(accountId, businessId, { keyHex });
  return withEngineDb(scope, open, (db) => work(asPullStore(db)));
}

type LocalCopy = Record<string, unknown[]>;

/** Everything that the phone holds of the gym's records, for comparing. */
export async function readCopy({ accountId, businessId }: Scope): Promise<LocalCopy | null> {
  return withScopeReader(accountId, businessId, async (store) => {
    const copy: LocalCopy = {};
    for (const table of ENTITY_TABLES) {
      // A table name cannot be bound as a parameter, so it is put into the text; it comes from the
      // schema's own list. The fixed order by id lets two copies be compared row by row.
      const rows = await store.queryAll(`SELECT * FROM ${table} ORDER BY id`);
      // The payload is spread last and wins over a column of the same name: a row with status
      // "active" and the payload {"status":"ended"} is given as "ended". A null payload adds
      // nothing, and one that is not JSON makes the whole read fail.
      copy[table] = rows.map(({ payload, ...columns }) => ({ ...columns, ...JSON.parse(String(payload)) }));
    }
    return copy;
  });
}
