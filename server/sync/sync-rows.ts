import type { GymCall } from "@/server/calls/call";
import { seesPayments } from "@/server/payments/payment-rights";
import { type AccessGrant, accessGrants } from "@/server/records/attendance/access-grant";
import { type Visit, visits } from "@/server/records/attendance/visits";
import { type Branch, branches } from "@/server/records/gyms";
import { type Member, members } from "@/server/records/members/member";
import { type MembershipPeriod, membershipPeriods } from "@/server/records/members/membership-period";
import { isOpenReport, type PaymentReport, paymentReports } from "@/server/records/payments/payments";
import { type BusinessDate, startOfDay } from "@/server/store/business-dates";

type SyncRecords = {
  branch: Branch;
  member: Member;
  accessApproval: AccessGrant;
  paymentReport: PaymentReport;
  membershipPeriod: MembershipPeriod;
  visit: Visit;
};

type SyncEntity = keyof SyncRecords;
export type SyncRow = { entity: SyncEntity; id: string };

type SyncSource<T> = {
  /** The ids in the order of a snapshot. */
  ids: () => string[];
  /** The record, unless it is one that the caller's phone does not keep. */
  kept: (id: string) => T | undefined;
};

export type PhoneCopy = ReturnType<typeof phoneCopy>;

/** What the caller's phone keeps of the gym. */
export function phoneCopy(call: GymCall, windowStart: BusinessDate) {
  const { records, gym } = call;
  const firstVisit = new Date(startOfDay(windowStart, gym.timezone)).toISOString();
  const idsOf = (list: readonly { id: string }[]) => list.map(({ id }) => id);
  const when = <T>(record: T | undefined, keeps: (record: T) => boolean) => (record !== undefined && keeps(record) ? record : undefined);

  // A snapshot comes in this order: what the desk needs first, visits from the newest on, and the long history of periods last.
  const sources: { [Entity in SyncEntity]: SyncSource<SyncRecords[Entity]> } = {
    branch: { ids: () => idsOf(records.all(branches)), kept: (id) => when(records.get(branches, id), ({ status }) => status === "active") },
    member: { ids: () => idsOf(records.all(members)), kept: (id) => records.get(members, id) },
    accessApproval: { ids: () => idsOf(records.all(accessGrants)), kept: (id) => records.get(accessGrants, id) },
    paymentReport: {
      ids: () => idsOf(records.all(paymentReports)),
      kept: (id) => when(records.get(paymentReports, id), (report) => isOpenReport(report) && seesPayments(call, report.receivingBranchId)),
    },
    visit: {
      ids: () => idsOf(records.all(visits).toReversed()),
      kept: (id) => when(records.get(visits, id), ({ arrivedAt }) => arrivedAt >= firstVisit),
    },
    membershipPeriod: { ids: () => idsOf(records.all(membershipPeriods)), kept: (id) => records.get(membershipPeriods, id) },
  };

  return {
    keeps: ({ entity, id }: SyncRow): boolean => sources[entity].kept(id) !== undefined,

    recordsOf: <Entity extends SyncEntity>(entity: Entity, rows: readonly SyncRow[]): SyncRecords[Entity][] =>
      rows.flatMap((row) => (row.entity === entity ? (sources[entity].kept(row.id) ?? []) : [])),

    /** At most `count` rows of a snapshot, from the one after `last` on. */
    snapshotAfter(last: SyncRow | null, count: number): SyncRow[] {
      const entities = Object.keys(sources) as SyncEntity[];
      const rows: SyncRow[] = [];
      for (const entity of entities.slice(last ? entities.indexOf(last.entity) : 0)) {
        const ids = sources[entity].ids();
        // Where the last row has gone meanwhile, its list starts over: rows may come twice, but none is left out.
        for (let place = entity === last?.entity ? ids.indexOf(last.id) + 1 : 0; place < ids.length; place++) {
          if (rows.length === count) return rows;
          const row = { entity, id: ids[place] as string };
          if (sources[entity].kept(row.id)) rows.push(row);
        }
      }
      return rows;
    },
  };
}
