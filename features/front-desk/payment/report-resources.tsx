import { gymApi } from "@/api/gym-api";
import { isKnownTimeZone } from "@/data/local/business-date";
import { readLocalBranches, readLocalTimeZone, withScopeReader } from "@/data/local/readers";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { useAsync } from "@/ui/loading/use-async";
import { FailurePanel } from "./failure-panel";
import { paymentAttemptStore } from "./payment-attempt-store";
import { PreselectMember } from "./preselect-member";
import { readOutcome } from "./read-outcome";
import type { ReceivingBranch } from "./use-report-draft";

export type ReportFacts = {
  accountId: string;
  businessId: string;
  gymName: string;
  initialMemberId: string | null;
  initialMemberLabel: string | null;
};

type Resources = { branches: readonly ReceivingBranch[]; timezone: string };

/** Brings the gym's branches and time zone, from the server or from this phone's copy. */
export function ReportResources({ online, ...facts }: ReportFacts & { online: boolean }) {
  const { accountId, businessId } = facts;
  const read = async () => {
    const [held, resources] = await Promise.all([
      paymentAttemptStore.forGym(accountId, businessId).read(),
      online ? readLiveResources(businessId) : readSavedResources(accountId, businessId),
    ]);
    return { ...resources, held };
  };
  const load = useAsync(() => readOutcome(read), [accountId, businessId, online]);
  if (load.status !== "ready") return <LoadingBlock what="branches and gym time" />;
  const outcome = load.data;
  if (!outcome.ok) return <FailurePanel kind={outcome.kind} onRetry={load.reload} title="Record payment unavailable" />;
  const { branches, timezone, held } = outcome.data;
  // A zone that this device does not know would refuse every typed time.
  const zone = isKnownTimeZone(timezone) ? timezone : "UTC";
  return <PreselectMember key={businessId} {...facts} online={online} branches={branches} timezone={zone} held={held} />;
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
