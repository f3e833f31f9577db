import { FailurePanel } from "@/features/front-desk/failure-panel";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { CreateMemberForm } from "./create-member-form";
import { useHomeBranches } from "./use-home-branches";

type CreateMemberLoaderProps = { businessId: string; accountId: string; online: boolean };

/** The form needs the gym's branches, from the server or from this phone's copy. */
export function CreateMemberLoader({ businessId, accountId, online }: CreateMemberLoaderProps) {
  const { answer, reload } = useHomeBranches({ businessId, accountId, online });
  if (answer.status === "loading") return <LoadingBlock what="branches" />;
  if (answer.status === "failed") {
    const kind = answer.kind === "unauthorized" ? "unauthorized" : "unavailable";
    return <FailurePanel kind={kind} title="Add member unavailable" onRetry={reload} />;
  }
  return <CreateMemberForm businessId={businessId} accountId={accountId} branches={answer.data} online={online} />;
}
