import { useState } from "react";
import { useScreenBusinessId } from "@/auth/selected-gym";
import { isSigningOut } from "@/auth/staff-session";
import { useStaffSession } from "@/auth/use-staff-session";
import { BackHome } from "@/features/frame/back-home";
import { NoGymPanel } from "@/features/frame/no-gym-panel";
import { RouteScopeGuard } from "@/features/frame/route-scope-guard";
import { Screen } from "@/features/frame/screen";
import { SignInButton } from "@/features/frame/sign-in-button";
import { TextPanel } from "@/features/frame/text-panel";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { NeedsAttentionBody } from "./needs-attention-body";
import { useSavedScope } from "./use-saved-scope";

/** Where staff settle what waits for them in a gym, first of all the saves that the server refused. */
export function NeedsAttentionScreen({ businessId }: { businessId?: string }) {
  return (
    <Screen kind="list" title="Needs attention" intro="Follow-ups first, then saves this phone could not send.">
      <Content businessId={useScreenBusinessId(businessId)} />
    </Screen>
  );
}

/** The list works on the phone's copy, so it does not wait for the session to be read. */
function Content({ businessId }: { businessId: string | null }) {
  const { state } = useStaffSession();
  const [openedDuringSignOut] = useState(isSigningOut);
  if (state.status === "signed-out") {
    return (
      <TextPanel title="Session ended" text="Sign in again to review unsent saves.">
        <SignInButton />
      </TextPanel>
    );
  }
  if (!businessId) {
    return <NoGymPanel />;
  }
  // The list would bring the gym's copy back while it is being wiped.
  if (openedDuringSignOut && state.status === "resolving") return <LoadingBlock what="unsent saves" />;
  return <SavesOfGym key={businessId} businessId={businessId} />;
}

/** Works on this phone's copy of the gym, under the account that the copy belongs to. */
function SavesOfGym({ businessId }: { businessId: string }) {
  const { accountId, isLoading } = useSavedScope(businessId);
  if (isLoading) return <LoadingBlock what="unsent saves" />;
  if (!accountId) {
    return (
      <TextPanel title="No offline copy" text="This phone has no saved copy for this gym yet. Sync once online before reviewing unsent saves.">
        <BackHome />
      </TextPanel>
    );
  }
  return (
    <RouteScopeGuard accountId={accountId} businessId={businessId}>
      <NeedsAttentionBody accountId={accountId} businessId={businessId} />
    </RouteScopeGuard>
  );
}
