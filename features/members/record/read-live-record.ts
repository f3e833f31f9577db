import { gymApi } from "@/api/gym-api";
import { isRefusedAs, readFailure } from "@/api/read-failure";
import { safeZone } from "@/data/local/business-date";
import { readMeasurementAccess } from "@/features/members/measurements/measurement-access";
import { sortPeriods } from "@/features/members/member-labels";
import { PAYMENT_HISTORY_LIMIT } from "@/features/members/member-money";
import type { MemberRecord } from "./member-record";

export const SHOWN_VISITS = 10;

/**
 * In this order: the record itself; what needs the member or costs more; measurements; photos.
 * It fails as its first five reads fail. The others belong to one panel each and never cost more than that panel.
 */
export async function readLiveRecord(businessId: string, memberId: string): Promise<MemberRecord> {
  const gym = gymApi(businessId);
  const [member, { periods }, { visits }, branches, context, passes, notes, measurementAccess] = await Promise.all([
    gym.members.get({ memberId }),
    gym.membershipPeriods.list({ memberId }),
    gym.attendanceVisits.list({ memberId, limit: SHOWN_VISITS }),
    gym.branches.list(),
    gym.attendanceVisits.context(),
    optional(gym.memberPasses.list({ memberId })),
    optional(gym.memberNotes.list({ memberId })),
    readMeasurementAccess(businessId),
  ]);
  const { homeBranchId } = member;
  const [entitlement, payments] = await Promise.all([
    homeBranchId ? optional(gym.accessGrants.entitlement({ memberId, branchId: homeBranchId })) : null,
    guarded(gym.membershipPayments.memberHistory({ memberId, limit: PAYMENT_HISTORY_LIMIT })),
  ]);
  const mayMeasure = measurementAccess.kind === "allowed" || measurementAccess.kind === "failed";
  const measurements = mayMeasure ? await optional(gym.bodyMeasurements.list({ memberId })) : null;
  const photos = await optional(gym.memberPhotos.list({ memberId }));
  return {
    isLive: true,
    member,
    branches,
    periods: sortPeriods(periods),
    visits,
    timezone: safeZone(context.businessTimezone),
    context,
    passes,
    notes: notes?.notes ?? null,
    entitlement,
    payments: payments.data,
    paymentsDenied: payments.isDenied,
    measurementAccess,
    measurements: measurements?.measurements ?? null,
    photoCount: photos?.photos.length ?? null,
  };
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
