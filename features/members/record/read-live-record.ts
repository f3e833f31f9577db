import { askOnce } from "@/api/ask-once";
import { gymApi } from "@/api/gym-api";
import { isUnanswered } from "@/api/read-failure";
import { safeZone } from "@/data/local/business-date";
import { learnGymTimeZone } from "@/features/frame/hold-gym-time-zone";
import { readMeasurementAccess } from "@/features/members/measurements/measurement-access";
import { sortPeriods } from "@/features/members/member-labels";
import { PAYMENT_HISTORY_LIMIT } from "@/features/members/member-money";
import { readReferral } from "@/features/members/referral/read-referral";
import { type OneAhead, oneAhead } from "@/ui/loading/one-ahead";
import { SHOWN_VISITS } from "./join-visits";
import { type MemberRecord, NO_SERVER_FACTS, type PanelRead, type ServerFacts } from "./member-record";

/**
 * Everything is asked for at once, but for what needs another answer. What others wait for goes first: a phone has only a few connections.
 * The record fails as its own five reads fail. The others belong to one panel each, which keeps what `readLast` says of it unless the
 * server refuses it; those without an answer are left in `unanswered`.
 */
export async function readLiveRecord(
  businessId: string,
  memberId: string,
  readLast: () => Partial<ServerFacts> | null = () => null,
  own: OneAhead["one"] = oneAhead().one,
): Promise<MemberRecord> {
  const gym = gymApi(businessId);
  const member = own(() => gym.members.get({ memberId }));
  const measurementAccess = readMeasurementAccess(businessId);
  const ownReads = Promise.all([
    member,
    own(() => gym.membershipPeriods.list({ memberId })),
    own(() => gym.attendanceVisits.list({ memberId, limit: SHOWN_VISITS })),
    own(() => gym.branches.list()),
    own(() => gym.attendanceVisits.context()),
  ]);

  const unanswered: PanelRead[] = [];
  const panel = async (read: PanelRead, refused: Partial<ServerFacts>): Promise<Partial<ServerFacts>> => {
    const ask = () =>
      read().catch((error: unknown) => {
        if (isUnanswered(error)) throw error;
        return refused;
      });
    return ask().catch(() => {
      unanswered.push(askOnce(ask));
      return {};
    });
  };
  const readEntitlement = async () => {
    const { homeBranchId: branchId } = await member;
    return { entitlement: branchId ? await gym.accessGrants.entitlement({ memberId, branchId }) : null };
  };
  const readMeasurements = async () => {
    const { kind } = await measurementAccess;
    return { measurements: kind === "allowed" || kind === "failed" ? (await gym.bodyMeasurements.list({ memberId })).measurements : null };
  };
  const readPayments = async () => ({
    payments: await gym.membershipPayments.memberHistory({ memberId, limit: PAYMENT_HISTORY_LIMIT }),
    paymentsDenied: false,
  });
  const panels = Promise.all([
    panel(async () => ({ referral: await readReferral(businessId, memberId) }), { referral: null }),
    panel(async () => ({ passes: await gym.memberPasses.list({ memberId }) }), { passes: null }),
    panel(async () => ({ notes: (await gym.memberNotes.list({ memberId })).notes }), { notes: null }),
    panel(readPayments, { payments: null, paymentsDenied: true }),
    panel(async () => ({ photoIds: (await gym.memberPhotos.list({ memberId })).photos.map(({ id }) => id) }), { photoIds: null }),
    panel(async () => ({ consent: await gym.whatsappReminders.getConsent({ memberId }) }), { consent: null }),
    panel(readEntitlement, { entitlement: null }),
    panel(readMeasurements, { measurements: null }),
  ]);

  const [ofMember, { periods }, { visits }, branches, context] = await ownReads;
  learnGymTimeZone(businessId, context.businessTimezone);
  const answers: Partial<ServerFacts> = Object.assign({}, ...(await panels));
  return {
    ...NO_SERVER_FACTS,
    ...readLast(),
    // Each change names the newest event: with older ones it would only be refused.
    passes: null,
    ...answers,
    measurementAccess: await measurementAccess,
    isLive: true,
    unanswered,
    member: ofMember,
    periods: sortPeriods(periods),
    visits,
    branches,
    context,
    timezone: safeZone(context.businessTimezone),
  };
}
