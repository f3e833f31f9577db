/*
 * Loads the gym's branches and time zone before the member is asked for. A load that is ready can
 * still carry a failed outcome, so both are checked in turn, and the failure panel offers a
 * reload.
 */
import { FailurePanel } from "@/features/front-desk/failure-panel";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { PreselectMember } from "./preselect-member";
import { useReportResources } from "./use-payment-desk";

export type ReportFacts = {
  accountId: string;
  businessId: string;
  gymName: string;
  initialMemberId: string | null;
};

/** Brings the gym's branches and time zone, from the server or from this phone's copy. */
export function ReportResources({ online, ...facts }: ReportFacts & { online: boolean }) {
  const { accountId, businessId } = facts;
  const load = useReportResources({ accountId, businessId, online });
  if (load.status !== "ready") return <LoadingBlock what="branches and gym time" />;
  const outcome = load.data;
  if (!outcome.ok) return <FailurePanel kind={outcome.kind} onRetry={load.reload} title="Record payment unavailable" />;
  const { branches, timezone, held } = outcome.data;
  // The key remounts everything below when the gym changes, so state from one gym is not carried
  // into the next.
  return <PreselectMember key={businessId} {...facts} online={online} branches={branches} timezone={timezone} held={held} />;
}
