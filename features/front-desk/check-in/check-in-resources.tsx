import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { readLocalBranches, withScopeReader } from "@/data/local/readers";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { readLocalAssignmentId } from "@/data/outbox/offline-access";
import { TextPanel } from "@/features/frame/text-panel";
import { answerOrCopy } from "@/platform/network/silent-connection";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { useAsync } from "@/ui/loading/use-async";
import { BackToMember } from "./back-to-member";
import { type CheckInFailureKind, failureKind } from "./failure-kind";
import { memberIdOnServer } from "./member-id-on-server";
import { PendingAttemptReader } from "./pending-attempt-reader";
import type { LiveCheckInProps } from "./use-live-check-in";

type CheckInResourcesProps = { accountId: string; businessId: string; memberId: string; online: boolean };

type Resources = Pick<LiveCheckInProps, "member" | "branches" | "context">;

/** Brings member, branches and the caller's assignment. Each refresh starts from nothing: what was read before never stands in for it. */
export function CheckInResources({ accountId, businessId, memberId, online }: CheckInResourcesProps) {
  const [refreshes, setRefreshes] = useState(0);
  const refresh = () => setRefreshes((count) => count + 1);
  const load = useAsync(async () => {
    try {
      const id = await memberIdOnServer({ accountId, businessId, memberId });
      // The server does not know a member yet who waits here to be sent.
      const saved = () => readSaved(accountId, businessId, id);
      const resources = await (online && !isLocalOptimisticId(id) ? answerOrCopy(readLive(businessId, id), saved) : saved());
      if (!resources) throw new Error("This phone's copy does not know the member or the staff assignment.");
      return { ok: true, resources } as const;
    } catch (error) {
      return { ok: false, kind: failureKind(error) } as const;
    }
  }, [accountId, businessId, memberId, online, refreshes]);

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
  return <PendingAttemptReader key={refreshes} accountId={accountId} businessId={businessId} {...load.data.resources} onRefreshContext={refresh} />;
}

async function readLive(businessId: string, memberId: string): Promise<Resources> {
  const gym = gymApi(businessId);
  const [member, branches, context] = await Promise.all([gym.members.get({ memberId }), gym.branches.list(), gym.attendanceVisits.context()]);
  return { member, branches, context };
}

async function readSaved(accountId: string, businessId: string, memberId: string): Promise<Resources | null> {
  return withScopeReader(accountId, businessId, async (store) => {
    const [row, branches, assignmentId] = await Promise.all([
      store.queryFirst<{ payload: string }>("SELECT payload FROM members WHERE id = ?", [memberId]),
      readLocalBranches(store),
      readLocalAssignmentId(store),
    ]);
    return row && assignmentId ? { member: JSON.parse(row.payload), branches, context: { assignmentId } } : null;
  });
}

function failureCopy(kind: CheckInFailureKind): string {
  if (kind === "unauthorized") return "Your staff session ended. Sign in again to continue.";
  return kind === "forbidden" ? "Only owner, admin and reception staff can record visits." : "Member and recording access could not be confirmed.";
}
