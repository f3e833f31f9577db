/*
 * Drives the application's data layer for one scope without screens: opening a gym, running sync
 * rounds, saving, and reading the local records back. A save is first prepared as a pair, a live
 * request and an outbox entry that carry the same key, so that a later replay repeats the request.
 * The kind of failure then decides whether the entry is queued or staff hear that the save was
 * refused or unclear. Sync events gather in one array shared by the whole module, from import on.
 */
import "@/data/local/start-sync";
import { staffApi } from "@/auth/staff-api";
import { classifyMissedVisitFailure } from "@/data/live/missed-visit-attempt";
import { mapPaymentFailure } from "@/data/live/payment-submission";
import { classifyWriteFailure } from "@/data/live/write-attempts";
import { withScopeReader } from "@/data/local/readers";
import { ENTITY_TABLES } from "@/data/local/schema";
import type { Scope } from "@/data/local/scope-store";
import { confirmOnlineSessionAccount } from "@/data/local/scope-wipes";
import { notifyWriteSucceeded, pullNow } from "@/data/local/sync-engine";
import { addSyncListener, markEngineSignedIn, type SyncStatusEvent, setActiveScope, whenSyncEnded } from "@/data/local/sync-state";
import { checkOfflineWriteAllowed, readLocalAssignmentId, readOfflineWriteAccess } from "@/data/outbox/offline-access";
import {
  buildAddMemberEnqueue,
  buildCashReportEnqueue,
  buildCheckInEnqueue,
  buildCheckOutEnqueue,
  buildMissedVisitEnqueue,
} from "@/data/outbox/offline-writes";
import { enqueueOfflineWrite, triggerOutboxReplay } from "@/data/outbox/outbox-db";
import { isLocalOptimisticId, type OutboxEnqueue, type OutboxKind } from "@/data/outbox/outbox-item";
import { isOfflineSaveableCreate } from "@/features/front-desk/add-member/create-rules";
import { failureKind } from "@/features/front-desk/check-in/failure-kind";

export { searchLocalMembers } from "@/data/local/readers";
/**
 * What the screens of the application do with its data layer, without the screens. Each save goes live first and into the
 * outbox only when nobody can tell what became of it.
 */
export { discardOutboxEntry, readOutboxCountsForScope, readOutboxForScope, retryOutboxEntry, triggerOutboxReplay } from "@/data/outbox/outbox-db";
export { staffApi, withScopeReader };

/**
 * Nothing here empties this list. To look at the events of one step, note the length before it and
 * read from there.
 */
export const syncEvents: SyncStatusEvent[] = [];
addSyncListener((event) => syncEvents.push(event));

/** Opens a gym on this phone, with a server or without; a phone that never saw one needs it. */
export async function openGym(scope: Scope): Promise<void> {
  // Any failure of the request counts as having no server, and opening goes on with what the phone
  // holds.
  const account = await staffApi!.base.me().catch(() => null);
  // Uses the account that the server names, not the one in the scope, and has to finish before the
  // engine hears of the scope.
  if (account) await confirmOnlineSessionAccount(account.account.id);
  markEngineSignedIn(scope);
  await setActiveScope(scope);
}

/**
 * Sends what waits, pulls, then gives entries that still wait another turn. It resolves even when
 * steps failed, so success has to be read from the events, the outbox or the copy.
 */
export async function syncCycle(scope: Scope): Promise<void> {
  // The catch belongs to the single step: a failed replay must not keep the pull from running.
  for (const step of [triggerOutboxReplay, pullNow, triggerOutboxReplay]) await step(scope).catch(() => undefined);
  await whenSyncEnded(scope);
}

export { whenSyncEnded };

/**
 * The kinds double as outbox kinds, which lets the queueing rules take them unchanged. Check-out
 * and adding a member name no branch.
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
 * The caller owns the key. With "k1", both the live request and the entry carry "k1"; after
 * "unclear" the same key and values must come again, because a new key would make it a different
 * request.
 */
export async function save(scope: Scope, key: string, wanted: DeskSave): Promise<Told> {
  // Built before the send, so that a queued entry keeps the time of this attempt and not that of
  // its replay.
  const request = await prepare(scope, key, wanted);
  // The server knows nothing of a member or a visit that waits on this phone.
  const isAboutWaiting = "memberId" in wanted && (isLocalOptimisticId(wanted.memberId) || ("visitId" in wanted && isLocalOptimisticId(wanted.visitId)));
  try {
    // A save about something that waits skips the send and falls through to the outbox.
    if (!isAboutWaiting) {
      await request.send();
      notifyWriteSucceeded(scope);
      return "recorded";
    }
  } catch (failure) {
    // Failures that may wait leave the catch and go on to the outbox. Of the rest, only a definite
    // one is told as refused.
    if (!mayQueue(wanted.kind, failure)) return classifyWriteFailure(failure) === "definite" ? "refused" : "unclear";
  }
  const branchId = "branchId" in wanted ? wanted.branchId : undefined;
  // The check is empty when the scope's store cannot be read; the entry is then not held back
  // here.
  const check = await withScopeReader(scope.accountId, scope.businessId, async (store) =>
    checkOfflineWriteAllowed(await readOfflineWriteAccess(store), wanted.kind, branchId),
  );
  // A request that was sent without a clear answer may have arrived, so a ban on offline writes
  // cannot turn it into "refused". Adding a member is queued whatever the check says.
  if (wanted.kind !== "addMember" && check && !check.ok) return "unclear";
  return enqueueOfflineWrite(scope, request.entry).then(
    () => "kept",
    () => "unclear",
  );
}

/** Each screen has its own rule for what may wait on the phone. */
function mayQueue(kind: OutboxKind, failure: unknown): boolean {
  // Check-in and check-out share the default rule. A payment failure that maps to anything but
  // "network" is not queued.
  switch (kind) {
    case "cashReport":
      return mapPaymentFailure(failure) === "network";
    case "missedVisit":
      return classifyMissedVisitFailure(failure) === "unavailable";
    case "addMember":
      return isOfflineSaveableCreate(failure);
    default:
      return failureKind(failure) === "unavailable";
  }
}

/**
 * The request is a function because nothing may go out until save calls it, and for a waiting
 * member it is never called.
 */
type PreparedSave = { send: () => Promise<unknown>; entry: OutboxEnqueue };

async function prepare({ accountId, businessId }: Scope, key: string, wanted: DeskSave): Promise<PreparedSave> {
  const api = staffApi!.forBusiness(businessId);
  const occurredAt = new Date().toISOString();
  const requestKey = key;
  // Read once, so that the live request and its entry name the same assignment.
  const expectedAssignmentId = (await withScopeReader(accountId, businessId, readLocalAssignmentId)) ?? "";
  switch (wanted.kind) {
    case "checkIn": {
      const { memberId, branchId } = wanted;
      return {
        // Only the entry carries the time of the event, since it may be replayed much later.
        send: () => api.attendanceVisits.record({ memberId, branchId, requestKey, expectedAssignmentId }),
        entry: buildCheckInEnqueue({ key, memberId, branchId, expectedAssignmentId, occurredAt }),
      };
    }
    case "checkOut": {
      const { memberId, visitId } = wanted;
      return {
        send: () => api.attendanceVisits.checkOut({ memberId, visitId, requestKey }),
        entry: buildCheckOutEnqueue({ key, memberId, visitId, occurredAt }),
      };
    }
    case "missedVisit": {
      // Takes the kind out, so that the spreads below hold nothing but the visit's own fields and
      // the assignment.
      const { kind, ...visit } = { ...wanted, expectedAssignmentId };
      return {
        send: () => api.attendanceVisits.recordRetrospective({ ...visit, requestKey }),
        entry: buildMissedVisitEnqueue({ key, ...visit }),
      };
    }
    case "addMember": {
      const { displayName } = wanted;
      return { send: () => api.members.create({ displayName, requestKey }), entry: buildAddMemberEnqueue({ key, displayName }) };
    }
    case "cashReport": {
      const { memberId, branchId: receivingBranchId, amountMinor } = wanted;
      // One object feeds both the request and the entry, so the two cannot drift apart.
      const report = {
        memberId,
        receivingBranchId,
        amountMinor,
        currency: "INR",
        method: "cash",
        reportedMoneyAt: null,
        reportedExternalReference: null,
      } as const;
      return { send: () => api.membershipPayments.report({ ...report, requestKey }), entry: buildCashReportEnqueue({ key, ...report }) };
    }
  }
}

export type LocalCopy = Record<string, unknown[]>;

/** Everything that the phone holds of the gym's records, for comparing. */
export async function readCopy({ accountId, businessId }: Scope): Promise<LocalCopy | null> {
  // Null means that the store could not be read, which is different from a gym without records:
  // that gives an empty list for each table.
  return withScopeReader(accountId, businessId, async (store) => {
    const copy: LocalCopy = {};
    for (const table of ENTITY_TABLES) {
      // The fixed order lets two copies be compared row by row.
      const rows = await store.queryAll(`SELECT * FROM ${table} ORDER BY id`);
      // Unpacks the payload beside the columns: id "m1" with payload {"displayName":"Asha"}
      // becomes {id: "m1", displayName: "Asha"}. Where both have a name, the payload wins.
      copy[table] = rows.map(({ payload, ...columns }) => ({ ...columns, ...JSON.parse(String(payload)) }));
    }
    return copy;
  });
}
