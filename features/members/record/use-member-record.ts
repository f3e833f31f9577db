import { useEffect } from "react";
import type { ApiFailureKind } from "@/api/api-outcome";
import type { SnapshotStatus } from "@/data/local/readers";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { subscribeOutboxChanges } from "@/data/outbox/outbox-changes";
import { useLastKnown } from "@/ui/loading/last-known";
import { useAsync } from "@/ui/loading/use-async";
import type { MemberRecord } from "./member-record";
import { readSavedRecord } from "./read-saved-record";
import type { ServerRecord } from "./use-server-record";

type SavedRecordFacts = { accountId: string; businessId: string; memberId: string; snapshot: SnapshotStatus | null };
type MemberRecordFacts = SavedRecordFacts & { server: ServerRecord };

type MemberRecordState = {
  record: MemberRecord | null;
  isLoading: boolean;
  /** Why there is no live record. */
  failure: ApiFailureKind | null;
  /** The id that the server gave a member who was queued when the link was made. */
  sentAs: string | null;
  reloadLive: () => void;
  reloadSaved: () => void;
};

/** The server's record; until it is there, and without it, the one on this phone. */
export function useMemberRecord({ server: { live, isUnanswered, reloadLive }, ...facts }: MemberRecordFacts): MemberRecordState {
  const { saved, reloadSaved } = useSavedRecord(facts);
  const savedFacts = saved.status === "ready" ? saved.data : null;
  // Without an answer only this phone knows of a visit that waits here: unseen, it would be recorded once more.
  const isBehind = isUnanswered && savedFacts?.record?.visits.some(({ id }) => isLocalOptimisticId(id));
  const isLiveShown = live.status === "ready" && !isBehind;
  const isLoading = live.status === "loading" || saved.status === "loading" || facts.snapshot === null;
  // While the copy is read anew the last record stays, and with it whatever somebody types into its forms.
  const record = useLastKnown(isLiveShown ? live.record : (savedFacts?.record ?? null), isLoading);
  return {
    record,
    isLoading,
    failure: live.status === "failed" ? live.kind : isBehind ? "unavailable" : null,
    sentAs: savedFacts?.sentAs ?? null,
    reloadLive,
    reloadSaved,
  };
}

function useSavedRecord({ accountId, businessId, memberId, snapshot }: SavedRecordFacts) {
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
