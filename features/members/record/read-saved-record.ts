import { safeZone } from "@/data/local/business-date";
import { readLocalBranches, readLocalMemberDetail, readLocalTimeZone, withScopeReader } from "@/data/local/readers";
import { isLocalOptimisticId, outboxIdOf } from "@/data/outbox/local-rows";
import { readLocalAssignmentId } from "@/data/outbox/offline-access";
import { resolveServerRef } from "@/data/outbox/outbox";
import { sortPeriods } from "@/features/members/member-labels";
import type { MemberRecord, ServerFacts } from "./member-record";
import { SHOWN_VISITS } from "./read-live-record";

/** `sentAs` is the id that the server gave a member who was queued when the link was made. */
export type SavedRecord = { record: MemberRecord | null; sentAs: string | null };

export function readSavedRecord(accountId: string, businessId: string, memberId: string): Promise<SavedRecord | null> {
  return withScopeReader(accountId, businessId, async (store) => {
    const [{ member, visits, periods, approvals }, branches, timezone, assignmentId] = await Promise.all([
      readLocalMemberDetail(store, memberId, SHOWN_VISITS),
      readLocalBranches(store),
      readLocalTimeZone(store),
      readLocalAssignmentId(store),
    ]);
    if (!member) return { record: null, sentAs: isLocalOptimisticId(memberId) ? await resolveServerRef(store, outboxIdOf(memberId)) : null };
    const newestFirst = [...approvals].sort((a, b) => (a.startsAt < b.startsAt ? 1 : -1));
    const record: MemberRecord = {
      isLive: false,
      context: null,
      member,
      branches,
      periods: sortPeriods(periods),
      visits,
      approvals: newestFirst,
      assignmentId,
      timezone: safeZone(timezone ?? "UTC"),
      ...NOT_ON_PHONE,
    };
    return { record, sentAs: null };
  });
}

const NOT_ON_PHONE: ServerFacts = {
  notes: [],
  invoices: null,
  invoicesDenied: false,
  payments: null,
  paymentsDenied: false,
  passes: null,
  entitlement: null,
  measurements: null,
  photoCount: null,
};
