import { FailurePanel } from "@/features/front-desk/failure-panel";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { useLastKnown } from "@/ui/loading/last-known";
import { CreateMemberForm } from "./create-member-form";
import { useHomeBranches } from "./use-home-branches";

type CreateMemberLoaderProps = { businessId: string; accountId: string; online: boolean };

/** The form needs the gym's branches, from the server or from this phone's copy. */
export function CreateMemberLoader({ businessId, accountId, online }: CreateMemberLoaderProps) {
  const { answer, reload } = useHomeBranches({ businessId, accountId, online });
  // What was typed outlives a read that is refused.
  const branches = useLastKnown(answer.status === "ready" ? answer.data : null, true);
  if (branches) return <CreateMemberForm businessId={businessId} accountId={accountId} branches={branches} online={online} />;
  if (answer.status !== "failed") return <LoadingBlock what="branches" />;
  return <FailurePanel kind={answer.kind === "unauthorized" ? answer.kind : "unavailable"} title="Add member unavailable" onRetry={reload} />;
}
