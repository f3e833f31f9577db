/*
 * Reads what the form needs from the server or from the phone, and separately the attempt noted
 * for a member. The member id is translated first, because the choice of source depends on whether
 * the server can know that member. Both sources give the same shape, and a failure to load the
 * resources comes back as a value with its kind, from which the caller picks its text.
 */
import { gymApi } from "@/api/gym-api";
import { readLocalBranches, readLocalSingleton, withScopeReader } from "@/data/local/readers";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { readLocalAssignmentId } from "@/data/outbox/offline-save-rights";
import { answerOrCopy } from "@/platform/network/silent-connection";
import { useAnswer, useAsync } from "@/ui/loading/use-async";
import { liveCheckInAttemptStore } from "./check-in-attempt-store";
import { type CheckInFailureKind, failureKind } from "./failure-kind";
import { memberIdOnServer } from "./member-id-on-server";
import type { LiveCheckInProps } from "./use-live-check-in";

type ResourcesOf = { accountId: string; businessId: string; memberId: string; online: boolean };

type Resources = Pick<LiveCheckInProps, "member" | "branches" | "context">;

type Load = { ok: true; resources: Resources } | { ok: false; kind: CheckInFailureKind };

/** Member, branches and the caller's assignment. Each refresh starts from nothing: what was read before never stands in for it. */
export function useCheckInResources({ accountId, businessId, memberId, online }: ResourcesOf, refreshes: number) {
  const read = async (): Promise<Load> => {
    try {
      const id = await memberIdOnServer({ accountId, businessId, memberId });
      // Both sources are wrapped in functions so that neither is read before it is chosen.
      // Otherwise live() would send its three requests even when the phone's copy is enough.
      const saved = () => readSaved(accountId, businessId, id);
      const live = () => readLive(businessId, id);
      // Online the server is asked, with the phone's copy handed along; offline the copy comes
      // first and the server is asked only if it gives null. A member sent in the meantime has a
      // server id by now and takes this path too.
      const readAny = async () => (online ? answerOrCopy(live(), saved) : ((await saved()) ?? live()));
      // The server does not know a member yet who waits here to be sent. One of whom the phone knows nothing it may know by now.
      const resources = await (isLocalOptimisticId(id) ? saved() : readAny());
      // Throwing leads a missing copy into the catch below, so it gets a failure kind just as a
      // failed request does.
      if (!resources) throw new Error("This phone's copy does not know the member or the staff assignment.");
      return { ok: true, resources };
    } catch (error) {
      return { ok: false, kind: failureKind(error) };
    }
  };
  // The reading does not use refreshes; it is a dependency so that raising it reads again for the
  // same ids.
  return useAnswer(read, [accountId, businessId, memberId, online, refreshes], isUnanswered);
}

/**
 * A load can fail and still be an answer: "forbidden" settles the matter, while these two kinds
 * leave it open.
 */
const isUnanswered = (load: Load): boolean => !load.ok && (load.kind === "unavailable" || load.kind === "rate-limited");

/** An earlier attempt for this member whose outcome nobody knows yet. */
export function usePendingCheckIn({ accountId, businessId, member }: Pick<LiveCheckInProps, "accountId" | "businessId" | "member">) {
  // A failed read is left to the error status, which PendingAttemptReader shows, and is not turned
  // into null.
  return useAsync(() => liveCheckInAttemptStore.read(accountId, businessId, member.id), [accountId, businessId, member.id]);
}

async function readLive(businessId: string, memberId: string): Promise<Resources> {
  const gym = gymApi(businessId);
  // One rejection rejects all three, so a partial answer from the server is not passed on.
  const [member, branches, context] = await Promise.all([gym.members.get({ memberId }), gym.branches.list(), gym.attendanceVisits.context()]);
  return { member, branches, context };
}

async function readSaved(accountId: string, businessId: string, memberId: string): Promise<Resources | null> {
  return withScopeReader(accountId, businessId, async (store) => {
    const [member, branches, assignmentId] = await Promise.all([
      readLocalSingleton<Resources["member"]>(store, "members", memberId),
      readLocalBranches(store),
      readLocalAssignmentId(store),
    ]);
    // A copy without the member or without the assignment counts as none. An empty branch list
    // does not void it; the form then says that no branch is available.
    return member && assignmentId ? { member, branches, context: { assignmentId } } : null;
  });
}
