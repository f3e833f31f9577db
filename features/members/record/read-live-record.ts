import { gymApi } from "@/api/gym-api";
import { isRefusedAs, readFailure } from "@/api/read-failure";
import { safeZone } from "@/data/local/business-date";
import { readMeasurementAccess } from "@/features/members/measurements/measurement-access";
import { sortPeriods } from "@/features/members/member-labels";
import { PAYMENT_HISTORY_LIMIT } from "@/features/members/member-money";
import { readReferral } from "@/features/members/referral/read-referral";
import type { MemberRecord } from "./member-record";

export const SHOWN_VISITS = 10;

/**
 * Everything is asked for at once, but for what needs another answer. What others wait for goes first: a phone has only a few connections.
 * The record fails as its own five reads fail. The others belong to one panel each and never cost more than that panel.
 */
export async function readLiveRecord(businessId: string, memberId: string): Promise<MemberRecord> {
  const gym = gymApi(businessId);
  const member = gym.members.get({ memberId });
  const measurementAccess = readMeasurementAccess(businessId);
  const { periods, context, notes, payments, measurements, photos, ...facts } = await together({
    member,
    measurementAccess,
    referral: optional(readReferral(businessId, memberId)),
    periods: gym.membershipPeriods.list({ memberId }),
    visits: gym.attendanceVisits.list({ memberId, limit: SHOWN_VISITS }).then(({ visits }) => visits),
    branches: gym.branches.list(),
    context: gym.attendanceVisits.context(),
    passes: optional(gym.memberPasses.list({ memberId })),
    notes: optional(gym.memberNotes.list({ memberId })),
    payments: guarded(gym.membershipPayments.memberHistory({ memberId, limit: PAYMENT_HISTORY_LIMIT })),
    photos: optional(gym.memberPhotos.list({ memberId })),
    consent: optional(gym.whatsappReminders.getConsent({ memberId })),
    entitlement: optional(member.then(({ homeBranchId }) => (homeBranchId ? gym.accessGrants.entitlement({ memberId, branchId: homeBranchId }) : null))),
    measurements: optional(measurementAccess.then(({ kind }) => (kind === "allowed" || kind === "failed" ? gym.bodyMeasurements.list({ memberId }) : null))),
  });
  return {
    ...facts,
    isLive: true,
    context,
    periods: sortPeriods(periods.periods),
    timezone: safeZone(context.businessTimezone),
    notes: notes?.notes ?? null,
    payments: payments.data,
    paymentsDenied: payments.isDenied,
    measurements: measurements?.measurements ?? null,
    photoIds: photos?.photos.map(({ id }) => id) ?? null,
  };
}

type Answers<Reads> = { [Name in keyof Reads]: Awaited<Reads[Name]> };

async function together<Reads extends Record<string, Promise<unknown>>>(reads: Reads): Promise<Answers<Reads>> {
  const answers = await Promise.all(Object.entries(reads).map(async ([name, read]) => [name, await read]));
  return Object.fromEntries(answers);
}

function optional<Data>(read: Promise<Data>): Promise<Data | null> {
  return read.catch(() => null);
}

/** Denied only by a refusal of access: a lost connection says nothing about rights. */
async function guarded<Data>(read: Promise<Data>): Promise<{ data: Data | null; isDenied: boolean }> {
  try {
    return { data: await read, isDenied: false };
  } catch (error) {
    const failure = readFailure(error);
    return { data: null, isDenied: isRefusedAs("UNAUTHORIZED", failure) || isRefusedAs("FORBIDDEN", failure) };
  }
}
