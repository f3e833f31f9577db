/*
 * Loads the member, the branches and the assignment, then hands them to the reader of pending
 * attempts. Until the load settles it shows a loading block, and after a failure a text with a
 * retry and a way back. One counter drives the reading anew, whether the retry button here or a
 * component further down asks for it.
 */
import { useState } from "react";
import { TextPanel } from "@/features/frame/text-panel";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { BackToMember } from "./back-to-member";
import type { CheckInFailureKind } from "./failure-kind";
import { PendingAttemptReader } from "./pending-attempt-reader";
import { useCheckInResources } from "./use-check-in-resources";

type CheckInResourcesProps = { accountId: string; businessId: string; memberId: string; online: boolean };

/** The form opens once it is known whom it is for, where, and who records. */
export function CheckInResources({ accountId, businessId, memberId, online }: CheckInResourcesProps) {
  // Only the change of this number matters: it is a dependency of the load and the key of the
  // reader below.
  const [refreshes, setRefreshes] = useState(0);
  const refresh = () => setRefreshes((count) => count + 1);
  const load = useCheckInResources({ accountId, businessId, memberId, online }, refreshes);
  if (load.status !== "ready") return <LoadingBlock what="member and recording access" />;
  if (!load.data.ok) {
    return (
      <>
        <TextPanel title={load.data.kind === "unauthorized" ? "Session expired" : "Check-in unavailable"} text={failureCopy(load.data.kind)}>
          <ActionButton label="Try again" onPress={refresh} />
        </TextPanel>
        <BackToMember businessId={businessId} memberId={memberId} />
      </>
    );
  }
  // A new key mounts the reader afresh, so the pending attempt is read again and the form does not
  // go on with state built on the earlier member and branches.
  return <PendingAttemptReader key={refreshes} accountId={accountId} businessId={businessId} {...load.data.resources} onRefreshContext={refresh} />;
}

function failureCopy(kind: CheckInFailureKind): string {
  if (kind === "unauthorized") return "Your staff session ended. Sign in again to continue.";
  return kind === "forbidden" ? "Only owner, admin and reception staff can record visits." : "Member and recording access could not be confirmed.";
}
