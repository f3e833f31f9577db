import { useEffect, useRef, useState } from "react";
import { type ApiFailureKind, readApiOutcome } from "@/api/api-outcome";
import type { SnapshotStatus } from "@/data/local/readers";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { subscribeOutboxChanges } from "@/data/outbox/outbox-changes";
import { useLastKnown } from "@/ui/loading/last-known";
import { useAsync } from "@/ui/loading/use-async";
import { useLiveRun } from "@/ui/loading/use-live-run";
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
  const { live, isUnanswered, reloadLive } = useLiveRecord(businessId, memberId);
  useFirstSyncEnd(snapshot, reloadLive);
  const { saved, reloadSaved } = useSavedRecord({ accountId, businessId, memberId, snapshot });
  const savedFacts = saved.status === "ready" ? saved.data : null;
  // Without an answer only this phone knows of a visit that waits here: unseen, it would be recorded once more.
  const isBehind = isUnanswered && savedFacts?.record?.visits.some(({ id }) => isLocalOptimisticId(id));
  const isLiveShown = live.status === "ready" && !isBehind;
  const isLoading = live.status === "loading" || saved.status === "loading" || snapshot === null;
  // While the copy is read anew the last record stays, and with it whatever somebody types into its forms.
  const record = useLastKnown(isLiveShown ? live.record : (savedFacts?.record ?? null), isLoading);
  return {
    record,
    isLoading,
    failure: live.status === "failed" ? live.kind : isBehind ? "unavailable" : null,
    sentAs: savedFacts?.sentAs ?? null,
    reloadLive,
    reload: () => {
      reloadLive();
      reloadSaved();
    },
  };
}

type LiveRecord = { status: "loading" } | { status: "ready"; record: MemberRecord } | { status: "failed"; kind: ApiFailureKind };

const LOADING = { status: "loading" } as const;

function useLiveRecord(businessId: string, memberId: string): { live: LiveRecord; isUnanswered: boolean; reloadLive: () => void } {
  const [isUnanswered, setIsUnanswered] = useState(false);
  const read = async (isNewest: () => boolean) => {
    const outcome = await readServerRecord(businessId, memberId);
    if (isNewest()) setIsUnanswered(isNoAnswer(outcome));
    return outcome;
  };
  const { result, reload } = useLiveRun<LiveRecord>(read, [businessId, memberId], LOADING, { isNoAnswer });
  return { live: result, isUnanswered, reloadLive: reload };
}

const isNoAnswer = (outcome: LiveRecord): boolean => outcome.status === "failed" && (outcome.kind === "unavailable" || outcome.kind === "server");

async function readServerRecord(businessId: string, memberId: string): Promise<LiveRecord> {
  // The server would refuse the id of a member who waits on this phone.
  if (isLocalOptimisticId(memberId)) return { status: "failed", kind: "server" };
  const outcome = await readApiOutcome(() => readLiveRecord(businessId, memberId));
  return outcome.ok ? { status: "ready", record: outcome.data } : { status: "failed", kind: outcome.kind };
}

/** It may have taken minutes, in which colleagues went on. */
function useFirstSyncEnd(snapshot: SnapshotStatus | null, readAgain: () => void): void {
  const isFilling = snapshot?.snapshotInProgress ?? false;
  const wasFilling = useRef(isFilling);
  useEffect(() => {
    if (wasFilling.current && !isFilling) readAgain();
    wasFilling.current = isFilling;
  }, [isFilling, readAgain]);
}

function useSavedRecord({ accountId, businessId, memberId, snapshot }: MemberRecordFacts) {
  const hasSnapshot = snapshot?.hasSnapshot ?? false;
  // A first sync moves its cursor with every page: the copy is read again once it is complete.
  const cursor = snapshot?.snapshotInProgress ? null : (snapshot?.cursor ?? null);
  const saved = useAsync(
    async () => (hasSnapshot ? readSavedRecord(accountId, businessId, memberId) : null),
    [accountId, businessId, memberId, hasSnapshot, cursor],
  );
  const { reload: reloadSaved } = saved;
  useEffect(() => subscribeOutboxChanges(reloadSaved), [reloadSaved]);
  return { saved, reloadSaved };
}
