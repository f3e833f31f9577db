import { useEffect, useRef } from "react";
import { type ApiFailureKind, type ApiOutcome, readApiOutcome } from "@/api/api-outcome";
import type { SnapshotStatus } from "@/data/local/readers";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { useLastKnown } from "@/ui/loading/last-known";
import { useAsync } from "@/ui/loading/use-async";
import type { MemberRecord } from "./member-record";
import { readLiveRecord } from "./read-live-record";
import { readSavedRecord } from "./read-saved-record";

type MemberRecordFacts = { accountId: string; businessId: string; memberId: string; snapshot: SnapshotStatus | null };

type MemberRecordState = {
  record: MemberRecord | null;
  isLoading: boolean;
  /** Why there is no live record. */
  failure: ApiFailureKind | null;
  /** The id that the server gave a member who was queued when the link was made. */
  sentAs: string | null;
  reloadLive: () => void;
  reload: () => void;
};

/** The server's record; until it is there, and without it, the one on this phone. */
export function useMemberRecord({ accountId, businessId, memberId, snapshot }: MemberRecordFacts): MemberRecordState {
  const hasSnapshot = snapshot?.hasSnapshot ?? false;
  const live = useAsync(() => readServerRecord(businessId, memberId), [businessId, memberId]);
  const saved = useAsync(
    async () => (hasSnapshot ? readSavedRecord(accountId, businessId, memberId) : null),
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
  const current = outcome?.ok ? outcome.data : (savedFacts?.record ?? null);
  const isLoading = live.status === "loading" || saved.status === "loading" || snapshot === null;
  // A sync makes the copy be read anew. Meanwhile the last record stays, and with it whatever somebody types into its forms.
  const record = useLastKnown(current, isLoading);
  return {
    record,
    isLoading,
    failure: outcome && !outcome.ok ? outcome.kind : null,
    sentAs: savedFacts?.sentAs ?? null,
    reloadLive,
    reload: () => {
      reloadLive();
      saved.reload();
    },
  };
}

async function readServerRecord(businessId: string, memberId: string): Promise<ApiOutcome<MemberRecord>> {
  // The server would refuse the id of a member who waits on this phone.
  if (isLocalOptimisticId(memberId)) return { ok: false, kind: "server" };
  return readApiOutcome(() => readLiveRecord(businessId, memberId));
}
