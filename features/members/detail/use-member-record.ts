import { useEffect, useRef } from "react";
import type { ApiFailureKind } from "@/api/api-outcome";
import { readApiOutcome } from "@/api/api-outcome";
import { gymApi } from "@/api/gym-api";
import {
  type LocalBranch,
  type LocalMember,
  type LocalVisit,
  readLocalBranches,
  readLocalMemberDetail,
  readLocalTimeZone,
  type SnapshotStatus,
  withScopeReader,
} from "@/data/local/readers";
import { isLocalOptimisticId, outboxIdOf } from "@/data/outbox/local-rows";
import type { CapabilityScope } from "@/data/outbox/offline-access";
import { resolveServerRef } from "@/data/outbox/outbox";
import { useAsync } from "@/ui/loading/use-async";

export type MemberRecord = {
  member: LocalMember;
  branches: readonly Pick<LocalBranch, "id" | "name">[];
  /** The newest first. */
  visits: readonly LocalVisit[];
  /** The gym's; null when it is not known. */
  timezone: string | null;
  /** Where the server lets this account check visits out. The copy on this phone does not say. */
  checkOut: CapabilityScope | null;
  isLive: boolean;
};

type MemberRecordFacts = { accountId: string; businessId: string; memberId: string; snapshot: SnapshotStatus | null };

export type MemberRecordState = {
  record: MemberRecord | null;
  isLoading: boolean;
  /** Why there is no live record. */
  failure: ApiFailureKind | null;
  /** The id that the server gave a member who was queued when the link was made. */
  sentAs: string | null;
  reloadLive: () => void;
  reload: () => void;
};

const SHOWN_VISITS = 10;

/** The server's record; until it is there, and without it, the one on this phone. */
export function useMemberRecord({ accountId, businessId, memberId, snapshot }: MemberRecordFacts): MemberRecordState {
  const hasSnapshot = snapshot?.hasSnapshot ?? false;
  const live = useAsync(() => readApiOutcome(() => readLive(businessId, memberId)), [businessId, memberId]);
  const saved = useAsync(
    async () => (hasSnapshot ? readSaved(accountId, businessId, memberId) : null),
    [accountId, businessId, memberId, hasSnapshot, snapshot?.cursor],
  );
  // What a sync has moved may be a visit that was saved on this phone: unseen, it would be recorded once more.
  const cursor = snapshot?.cursor ?? null;
  const knownCursor = useRef(cursor);
  const { reload: reloadLive } = live;
  useEffect(() => {
    if (knownCursor.current !== null && knownCursor.current !== cursor) reloadLive();
    knownCursor.current = cursor;
  }, [cursor, reloadLive]);

  const outcome = live.status === "ready" ? live.data : null;
  const savedFacts = saved.status === "ready" ? saved.data : null;
  return {
    record: outcome?.ok ? outcome.data : (savedFacts?.record ?? null),
    isLoading: live.status === "loading" || saved.status === "loading" || snapshot === null,
    failure: outcome && !outcome.ok ? outcome.kind : null,
    sentAs: savedFacts?.sentAs ?? null,
    reloadLive,
    reload: () => {
      reloadLive();
      saved.reload();
    },
  };
}

async function readLive(businessId: string, memberId: string): Promise<MemberRecord> {
  const gym = gymApi(businessId);
  const [member, branches, { visits }, context] = await Promise.all([
    gym.members.get({ memberId }),
    gym.branches.list(),
    gym.attendanceVisits.list({ memberId, limit: SHOWN_VISITS }),
    gym.attendanceVisits.context(),
  ]);
  const checkOut = { allowed: context.canCheckOut, businessWide: context.checkOutBusinessWide, branchIds: context.checkOutBranchIds };
  return { member, branches, visits, timezone: context.businessTimezone, checkOut, isLive: true };
}

function readSaved(
  accountId: string,
  businessId: string,
  memberId: string,
): Promise<(Pick<MemberRecordState, "sentAs"> & { record: MemberRecord | null }) | null> {
  return withScopeReader(accountId, businessId, async (store) => {
    const [{ member, visits }, branches, timezone] = await Promise.all([
      readLocalMemberDetail(store, memberId, SHOWN_VISITS),
      readLocalBranches(store),
      readLocalTimeZone(store),
    ]);
    if (member) return { record: { member, branches, visits, timezone, checkOut: null, isLive: false }, sentAs: null };
    const sentAs = isLocalOptimisticId(memberId) ? await resolveServerRef(store, outboxIdOf(memberId)) : null;
    return { record: null, sentAs };
  });
}
