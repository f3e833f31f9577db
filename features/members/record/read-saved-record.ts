/*
 * Builds a member's record from the copy on this phone, all within one scoped store. The linked id
 * is resolved first, because the member's rows are looked up by the server's id once there is one.
 * Branches, zone and assignment are read beside them, and the zone then gives today's date, from
 * which each period's status is worked out anew.
 */
import { businessToday, safeZone } from "@/data/local/business-date";
import { type LocalPeriod, readLocalBranches, readLocalMemberDetail, readLocalTimeZone, withScopeReader } from "@/data/local/readers";
import { isLocalOptimisticId, outboxIdOf } from "@/data/outbox/local-rows";
import { readLocalAssignmentId } from "@/data/outbox/offline-save-rights";
import { resolveServerRef } from "@/data/outbox/outbox";
import { sortPeriods } from "@/features/members/member-labels";
import { SHOWN_VISITS } from "./join-visits";
import { type MemberRecord, NO_SERVER_FACTS } from "./member-record";

/** `sentAs` is the id that the server gave a member who was queued when the link was made. */
type SavedRecord = { record: MemberRecord | null; sentAs: string | null };

export function readSavedRecord(accountId: string, businessId: string, linkedId: string): Promise<SavedRecord | null> {
  return withScopeReader(accountId, businessId, async (store) => {
    const sentAs = isLocalOptimisticId(linkedId) ? await resolveServerRef(store, outboxIdOf(linkedId)) : null;
    const memberId = sentAs ?? linkedId;
    const [{ member, visits, periods, approvals }, branches, gymZone, assignmentId] = await Promise.all([
      readLocalMemberDetail(store, memberId, SHOWN_VISITS),
      readLocalBranches(store),
      readLocalTimeZone(store),
      readLocalAssignmentId(store),
    ]);
    // The new id is handed back even without a record, so the caller can still move on to it.
    if (!member) return { record: null, sentAs };
    const timezone = safeZone(gymZone ?? "UTC");
    const today = businessToday(timezone);
    // Sorts a copy, as sort would reorder the reader's own array.
    const newestFirst = [...approvals].sort((a, b) => (a.startsAt < b.startsAt ? 1 : -1));
    const record: MemberRecord = {
      isLive: false,
      context: null,
      member,
      branches,
      periods: sortPeriods(periods).map((period) => ({ ...period, status: statusOn(today, period) })),
      visits,
      approvals: newestFirst,
      assignmentId,
      timezone,
      ...NO_SERVER_FACTS,
    };
    return { record, sentAs };
  });
}

/** The copy may be older than the last day of a period. */
function statusOn(today: string, { startDate, lastValidDate }: LocalPeriod): LocalPeriod["status"] {
  // Compared as text, which holds for year-first dates. Both end days count: a period from
  // 2024-03-01 to 2024-03-31 is current on the 31st and ended on 2024-04-01.
  if (startDate > today) return "scheduled";
  return lastValidDate < today ? "ended" : "current";
}
