import { useEffect } from "react";
import type { DayVisit } from "@/data/local/readers";
import type { StaffSyncState } from "@/features/shell/sync/staff-sync";
import { useFocusReload } from "@/ui/loading/focus-reload";
import { useLastKnown } from "@/ui/loading/last-known";
import { useLatest } from "@/ui/loading/latest";
import { useAsync } from "@/ui/loading/use-async";
import type { HomeSummary } from "./derive-local-home-summary";
import { useNewestSummary } from "./newest-summary";
import { readGym } from "./read-gym";
import { readLocalBranchDayBundle, readLocalSummaryBundle } from "./read-local-home";
import { useNewDay } from "./use-new-day";

export type Arrivals = {
  branchId: string;
  date: string;
  timezone: string;
  visits: Pick<DayVisit, "id" | "memberId" | "memberName" | "arrivedAt" | "checkedOutAt" | "admissionBasis">[];
};

type ShownDay = { summary: HomeSummary; arrivals: Arrivals; isOffline: boolean };

type BranchDaySource = { businessId: string; accountId: string | null; sync: StaffSyncState | null; branchId: string };

/**
 * A day that this phone holds shows at once; the live one takes its place when it arrives. The figures are the whole gym's:
 * after another branch is chosen they stand beside the arrivals of the one before, until the new ones are there.
 */
export function useBranchDay({ businessId, accountId, sync, branchId }: BranchDaySource): {
  day: ShownDay | null;
  isLoading: boolean;
  reloadLive: () => void;
} {
  const { hasSnapshot = false, cursor = null } = sync?.snapshot ?? {};
  const { newest, share } = useNewestSummary();
  const live = useAsync(() => readLiveDay(businessId, branchId, share), [businessId, branchId]);
  const liveDay = live.status === "ready" && live.data.ok ? live.data.data : null;
  // Behind the live day nobody sees the saved one: reading it after each page would hold up a gym's first sync.
  const isSavedDayWanted = accountId !== null && hasSnapshot && !liveDay;
  const saved = useAsync(
    async () => (isSavedDayWanted ? readSavedDay(accountId, businessId, branchId) : null),
    [accountId, businessId, branchId, isSavedDayWanted, isSavedDayWanted && cursor],
  );
  useFocusReload(() => {
    live.reload();
    saved.reload();
  });

  // The copy moves on only while the server answers: a live day that failed is asked for again.
  const { reload: reloadLive } = live;
  const liveFailed = useLatest(live.status !== "loading" && !liveDay);
  useEffect(() => {
    if (cursor && liveFailed.current) reloadLive();
  }, [cursor, liveFailed, reloadLive]);

  const savedDay = saved.status === "ready" ? saved.data : null;
  const isLoading = live.status === "loading" || saved.status === "loading";
  const day = useLastKnown(liveDay ?? savedDay, isLoading);
  useNewDay(day?.arrivals.timezone ?? "UTC", () => {
    live.reload();
    saved.reload();
  });
  return { day: day && newest && !day.isOffline ? { ...day, summary: newest } : day, isLoading, reloadLive };
}

/** The day list is asked for only when the figures have answered. */
function readLiveDay(businessId: string, branchId: string, share: ReturnType<typeof useNewestSummary>["share"]) {
  return readGym(businessId, async (gym): Promise<ShownDay> => {
    const summary = await share(() => gym.gymSummary.today());
    return { summary, arrivals: { ...(await gym.attendanceVisits.dayList({ branchId })), branchId }, isOffline: false };
  });
}

async function readSavedDay(accountId: string, businessId: string, branchId: string): Promise<ShownDay | null> {
  const day = await readLocalBranchDayBundle(accountId, businessId, branchId);
  const summary = day && (await readLocalSummaryBundle(accountId, businessId, day.businessDate, day.timezone));
  return summary && { summary, arrivals: { branchId, date: day.businessDate, timezone: day.timezone, visits: day.visits }, isOffline: true };
}
