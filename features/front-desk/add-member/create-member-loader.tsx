import { useState } from "react";
import { SignInButton } from "@/features/frame/sign-in-button";
import { TextPanel } from "@/features/frame/text-panel";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { CreateMemberForm } from "./create-member-form";
import { useHomeBranches } from "./use-home-branches";

type CreateMemberLoaderProps = { businessId: string; accountId: string; online: boolean };

/** The form needs the gym's branches, from the server or from this phone's copy. */
export function CreateMemberLoader({ businessId, accountId, online }: CreateMemberLoaderProps) {
  const [retries, setRetries] = useState(0);
  const load = useHomeBranches({ businessId, accountId, online }, retries);
  if (load.status !== "ready") return <LoadingBlock what="branches" />;
  if (!load.data.ok) return <FailurePanel isSignedOut={load.data.isSignedOut} onRetry={() => setRetries(retries + 1)} />;
  return <CreateMemberForm businessId={businessId} accountId={accountId} branches={load.data.branches} online={online} />;
}

function FailurePanel({ isSignedOut, onRetry }: { isSignedOut: boolean; onRetry: () => void }) {
  if (isSignedOut) {
    return (
      <TextPanel title="Session expired" text="Your staff session expired or was ended. Sign in again to continue.">
        <ActionButton label="Try again" variant="quiet" onPress={onRetry} />
        <SignInButton />
      </TextPanel>
    );
  }
  return (
    <TextPanel title="Add member unavailable" text="The staff API could not load this view.">
      <ActionButton label="Try again" onPress={onRetry} />
    </TextPanel>
  );
}
