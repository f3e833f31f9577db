import { gymApi } from "@/api/gym-api";
import { readFailure } from "@/api/read-failure";
import { safeZone } from "@/data/local/business-date";
import { learnGymTimeZone } from "@/features/frame/hold-gym-time-zone";
import { readMeasurementAccess } from "@/features/members/measurements/measurement-access";
import { sortPeriods } from "@/features/members/member-labels";
import { PAYMENT_HISTORY_LIMIT } from "@/features/members/member-money";
import { readReferral } from "@/features/members/referral/read-referral";
import type { MemberRecord } from "./member-record";

export const SHOWN_VISITS = 10;

/** The read of this member's record that has failed. */
export type FailedRead = { memberId: string; ask: (() => Promise<unknown>) | null };

/**
 * Everything is asked for at once, but for what needs another answer. What others wait for goes first: a phone has only a few connections.
 * The record fails as its own five reads fail. The others belong to one panel each, which keeps what the `last` record says of it
 * unless the server refuses it. After a failure the one read that `failed` goes ahead alone: a server that is away is not asked for all
 * of them time and again.
 */
export async function readLiveRecord(
  businessId: string,
  memberId: string,
  last: MemberRecord | null,
  failed: FailedRead = { memberId, ask: null },
): Promise<MemberRecord> {
  const gym = gymApi(businessId);
  if (failed.ask) {
    await failed.ask();
    failed.ask = null;
  }
  const own = <Answer>(ask: () => Promise<Answer>) =>
    ask().catch((error: unknown) => {
      failed.ask ??= ask;
      throw error;
    });
  const member = own(() => gym.members.get({ memberId }));
  const measurementAccess = readMeasurementAccess(businessId);
  const { periods, context, payments, ...facts } = await together({
    member,
    measurementAccess,
    referral: optional(readReferral(businessId, memberId), last?.referral),
    periods: own(() => gym.membershipPeriods.list({ memberId })),
    visits: own(async () => (await gym.attendanceVisits.list({ memberId, limit: SHOWN_VISITS })).visits),
    branches: own(() => gym.branches.list()),
    context: own(() => gym.attendanceVisits.context()),
    // Each change names the newest event: with older ones it would only be refused.
    passes: optional(gym.memberPasses.list({ memberId }), null),
    notes: optional(
      gym.memberNotes.list({ memberId }).then(({ notes }) => notes),
      last?.notes,
    ),
    payments: gym.membershipPayments.memberHistory({ memberId, limit: PAYMENT_HISTORY_LIMIT }).then(
      (page) => ({ payments: page, paymentsDenied: false }),
      (error: unknown) => (isDenied(error) ? { payments: null, paymentsDenied: true } : { payments: last?.payments ?? null, paymentsDenied: false }),
    ),
    photoIds: optional(
      gym.memberPhotos.list({ memberId }).then(({ photos }) => photos.map(({ id }) => id)),
      last?.photoIds,
    ),
    consent: optional(gym.whatsappReminders.getConsent({ memberId }), last?.consent),
    entitlement: optional(
      member.then(({ homeBranchId }) => (homeBranchId ? gym.accessGrants.entitlement({ memberId, branchId: homeBranchId }) : null)),
      last?.entitlement,
    ),
    measurements: optional(
      measurementAccess.then(async ({ kind }) => {
        const mayMeasure = kind === "allowed" || kind === "failed";
        return mayMeasure ? (await gym.bodyMeasurements.list({ memberId })).measurements : null;
      }),
      last?.measurements,
    ),
  });
  learnGymTimeZone(businessId, context.businessTimezone);
  return { ...facts, ...payments, isLive: true, context, periods: sortPeriods(periods.periods), timezone: safeZone(context.businessTimezone) };
}

type Answers<Reads> = { [Name in keyof Reads]: Awaited<Reads[Name]> };

async function together<Reads extends Record<string, Promise<unknown>>>(reads: Reads): Promise<Answers<Reads>> {
  const answers = await Promise.all(Object.entries(reads).map(async ([name, read]) => [name, await read]));
  return Object.fromEntries(answers);
}

function optional<Data>(read: Promise<Data>, last: Data | null | undefined): Promise<Data | null> {
  return read.catch((error: unknown) => (isDenied(error) ? null : (last ?? null)));
}

/** A refusal of access alone: a lost connection says nothing about rights. */
function isDenied(error: unknown): boolean {
  const { kind } = readFailure(error);
  return kind === "unauthorized" || kind === "forbidden";
}
