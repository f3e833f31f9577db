import { readApiOutcome } from "@/api/api-outcome";
import { gymApi } from "@/api/gym-api";
import type { DayVisit } from "@/data/local/readers";
import { learnGymTimeZone } from "@/features/frame/hold-gym-time-zone";
import type { StaffSyncState } from "@/features/shell/sync/staff-sync";
import { useLastKnown } from "@/ui/loading/last-known";
import { useGymDay } from "@/ui/loading/new-day";
import { useLiveAnswer } from "@/ui/loading/use-live-answer";
import type { HomeSummary } from "./derive-local-home-summary";
import { useNewestSummary } from "./newest-summary";
import { readLocalBranchDayBundle, readLocalSummaryBundle } from "./read-local-home";
import { useCopyRead } from "./use-copy-read";

export type Arrivals = {
  branchId: string;
  date: string;
  timezone: string;
  visits: Pick<DayVisit, "id" | "memberId" | "memberName" | "arrivedAt" | "checkedOutAt" | "admissionBasis" | "invalid" | "isCheckOutWaiting">[];
};

type ShownDay = { summary: HomeSummary; arrivals: Arrivals; isOffline: boolean };

type BranchDaySource = { businessId: string; accountId: string | null; sync: StaffSyncState | null; branchId: string };

/**
 * A day that this phone holds shows at once, and the live one takes its place when it arrives. Once the server stops answering the
 * phone's day is the newer one: it counts the visits that wait here. The figures are the whole gym's: after another branch is chosen
 * they stand beside the arrivals of the one before, until the new ones are there.
 */
export function useBranchDay({ businessId, accountId, sync, branchId }: BranchDaySource): {
  day: ShownDay | null;
  isLoading: boolean;
  reloadLive: () => void;
} {
  const { newest, share } = useNewestSummary();
  const { answer: live, isUnanswered, reload } = useLiveAnswer(() => readLiveDay(businessId, branchId, share), [businessId, branchId, useGymDay()]);
  const liveDay = live.status === "ready" ? live.data : null;
  const isCovered = liveDay !== null && !isUnanswered;
  const saved = useCopyRead({ accountId, sync, isCovered, read: (owner) => readSavedDay(owner, businessId, branchId) }, [businessId, branchId]);
  const isLoading = live.status === "loading" || saved.status === "loading";
  const day = useLastKnown(isCovered ? liveDay : (saved.data ?? liveDay), isLoading);
  return { day: day && newest && !day.isOffline ? { ...day, summary: newest } : day, isLoading, reloadLive: reload };
}

/** The day list is asked for only when the figures have answered. */
function readLiveDay(businessId: string, branchId: string, share: ReturnType<typeof useNewestSummary>["share"]) {
  return readApiOutcome(async (): Promise<ShownDay> => {
    const gym = gymApi(businessId);
    const summary = await share(() => gym.gymSummary.today());
    learnGymTimeZone(businessId, summary.timezone);
    return { summary, arrivals: { ...(await gym.attendanceVisits.dayList({ branchId })), branchId }, isOffline: false };
  });
}

async function readSavedDay(accountId: string, businessId: string, branchId: string): Promise<ShownDay | null> {
  const day = await readLocalBranchDayBundle(accountId, businessId, branchId);
  const summary = day && (await readLocalSummaryBundle(accountId, businessId, day.businessDate, day.timezone));
  if (!summary) return null;
  // Newest first, as the server lists them: no row moves under a finger when one day takes the place of the other.
  const visits = [...day.visits].reverse();
  return { summary, arrivals: { branchId, date: day.businessDate, timezone: day.timezone, visits }, isOffline: true };
}
