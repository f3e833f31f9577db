import { useRouter } from "expo-router";
import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { readFailure } from "@/api/read-failure";
import { readLocalBranches, withScopeReader } from "@/data/local/readers";
import { TextPanel } from "@/features/frame/text-panel";
import { answerOrCopy } from "@/platform/network/silent-connection";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { useAsync } from "@/ui/loading/use-async";
import { CreateMemberForm } from "./create-member-form";

type CreateMemberLoaderProps = { businessId: string; accountId: string; online: boolean };

type Branches = readonly { id: string; name: string }[];
type ReadOutcome = { ok: true; branches: Branches } | { ok: false; isSignedOut: boolean };

/** The form needs the gym's branches, from the server or from this phone's copy. */
export function CreateMemberLoader({ businessId, accountId, online }: CreateMemberLoaderProps) {
  const [retries, setRetries] = useState(0);
  const read = async () => {
    const readSaved = () => withScopeReader<Branches>(accountId, businessId, readLocalBranches);
    const branches = await (online ? answerOrCopy<Branches>(gymApi(businessId).branches.list(), readSaved) : readSaved());
    if (!branches) throw new Error("No offline copy for this gym.");
    return branches;
  };
  const load = useAsync(() => readOutcome(read), [businessId, accountId, online, retries]);
  if (load.status !== "ready") return <LoadingBlock what="branches" />;
  if (!load.data.ok) return <FailurePanel isSignedOut={load.data.isSignedOut} onRetry={() => setRetries(retries + 1)} />;
  return <CreateMemberForm businessId={businessId} accountId={accountId} branches={load.data.branches} online={online} />;
}

async function readOutcome(read: () => Promise<Branches>): Promise<ReadOutcome> {
  try {
    return { ok: true, branches: await read() };
  } catch (error) {
    const { code, status } = readFailure(error);
    return { ok: false, isSignedOut: code === "UNAUTHORIZED" || status === 401 };
  }
}

function FailurePanel({ isSignedOut, onRetry }: { isSignedOut: boolean; onRetry: () => void }) {
  const router = useRouter();
  if (isSignedOut) {
    return (
      <TextPanel title="Session expired" text="Your staff session expired or was ended. Sign in again to continue.">
        <ActionButton label="Try again" variant="quiet" onPress={onRetry} />
        <ActionButton label="Go to staff sign-in" onPress={() => router.replace("/staff/login")} />
      </TextPanel>
    );
  }
  return (
    <TextPanel title="Add member unavailable" text="The staff API could not load this view.">
      <ActionButton label="Try again" onPress={onRetry} />
    </TextPanel>
  );
}
