import { useState } from "react";
import { FailurePanel } from "@/features/front-desk/failure-panel";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { CreateMemberForm } from "./create-member-form";
import { useHomeBranches } from "./use-home-branches";

type CreateMemberLoaderProps = { businessId: string; accountId: string; online: boolean };

/** The form needs the gym's branches, from the server or from this phone's copy. */
export function CreateMemberLoader({ businessId, accountId, online }: CreateMemberLoaderProps) {
  const [retries, setRetries] = useState(0);
  const load = useHomeBranches({ businessId, accountId, online }, retries);
  if (load.status !== "ready") return <LoadingBlock what="branches" />;
  if (!load.data.ok) {
    const kind = load.data.kind === "unauthorized" ? "unauthorized" : "unavailable";
    return <FailurePanel kind={kind} title="Add member unavailable" onRetry={() => setRetries(retries + 1)} />;
  }
  return <CreateMemberForm businessId={businessId} accountId={accountId} branches={load.data.data} online={online} />;
}
