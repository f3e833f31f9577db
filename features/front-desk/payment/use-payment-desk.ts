import { isUnanswered, readApiOutcome } from "@/api/api-outcome";
import { gymApi } from "@/api/gym-api";
import { safeZone } from "@/data/local/business-date";
import { readLocalBranches, readLocalMemberDetail, readLocalTimeZone, withScopeReader } from "@/data/local/readers";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { memberIdOnServer } from "@/features/front-desk/check-in/member-id-on-server";
import { useAnswer, useAsync } from "@/ui/loading/use-async";
import { type LiveAnswer, useLiveAnswer } from "@/ui/loading/use-live-answer";
import { paymentAttemptStore } from "./payment-attempt-store";
import { canReportPendingPayments, memberHitLabel } from "./payment-report";
import { shownMemberNumber } from "./use-member-search";
import type { ReceivingBranch, SelectedMember } from "./use-report-draft";

type Gym = { accountId: string; businessId: string; online: boolean };
type Resources = { branches: readonly ReceivingBranch[]; timezone: string };

/** What the form needs of the gym, from the server or from this phone's copy. A branch may close while it stands open. */
export function useReportResources({ accountId, businessId, online }: Gym): LiveAnswer<Resources> {
  const read = async () => {
    const { branches, timezone } = await (online ? readLiveResources(businessId) : readSavedResources(accountId, businessId));
    // A zone that this device does not know would refuse every typed time.
    return { branches, timezone: safeZone(timezone) };
  };
  return useLiveAnswer(() => readApiOutcome(read), [accountId, businessId, online]);
}

async function readLiveResources(businessId: string): Promise<Resources> {
  const client = gymApi(businessId);
  const [branches, { timezone }] = await Promise.all([client.branches.list(), client.gymSummary.today()]);
  return { branches, timezone };
}

async function readSavedResources(accountId: string, businessId: string): Promise<Resources> {
  const saved = await withScopeReader(accountId, businessId, async (store) => {
    const [branches, timezone] = await Promise.all([readLocalBranches(store), readLocalTimeZone(store)]);
    return { branches, timezone: timezone ?? "UTC" };
  });
  if (!saved) throw new Error("No offline copy for this gym.");
  return saved;
}

/** The report of unknown outcome that is held for the gym as the form opens, which settles it from then on. */
export function useReportAtOpening({ accountId, businessId }: Gym) {
  return useAsync(() => paymentAttemptStore.forGym(accountId, businessId).read(), [accountId, businessId]);
}

/** Whether the caller may report payments, which the owner may change at any time. Offline nobody can say, and the form opens. */
export function useReportRight(businessId: string, online: boolean): LiveAnswer<boolean> {
  const read = async () => !online || canReportPendingPayments(await gymApi(businessId).financeCapabilities.mine());
  return useLiveAnswer(() => readApiOutcome(read), [businessId, online]);
}

export function useReceivingEndpoints(businessId: string) {
  return useAnswer(() => readApiOutcome(() => gymApi(businessId).membershipPayments.endpoints.list()), [businessId], isUnanswered);
}

/** The member whom the screen's link names, if any. */
export function useNamedMember({ accountId, businessId, online, initialMemberId }: Gym & { initialMemberId: string | null }) {
  const read = async (): Promise<SelectedMember | null> => {
    if (initialMemberId === null) return null;
    const memberId = await memberIdOnServer({ accountId, businessId, memberId: initialMemberId });
    const isKnown = online && !isLocalOptimisticId(memberId);
    const member = isKnown
      ? await gymApi(businessId).members.get({ memberId })
      : (await withScopeReader(accountId, businessId, (store) => readLocalMemberDetail(store, memberId, 0)))?.member;
    if (typeof member?.id !== "string") return null;
    return { id: member.id, label: memberHitLabel({ displayName: member.displayName, memberNumber: shownMemberNumber(member) }) };
  };
  return useAsync(() => readApiOutcome(read), [accountId, businessId, online, initialMemberId]);
}
