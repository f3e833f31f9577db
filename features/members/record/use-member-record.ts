import { useEffect } from "react";
import type { ApiFailureKind } from "@/api/api-outcome";
import type { SnapshotStatus } from "@/data/local/readers";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { subscribeOutboxChanges } from "@/data/outbox/outbox-changes";
import { withoutInvalid } from "@/features/attendance/attendance-rules";
import { useWaitingCheckOuts } from "@/features/attendance/check-out/use-waiting-check-outs";
import { useLastKnown } from "@/ui/loading/last-known";
import { useAsync } from "@/ui/loading/use-async";
import { joinVisits } from "./join-visits";
import type { ShownRecord } from "./member-record";
import { readSavedRecord } from "./read-saved-record";
import type { ServerRecord } from "./use-server-record";

type SavedRecordFacts = { accountId: string; businessId: string; memberId: string; snapshot: SnapshotStatus | null };
type MemberRecordFacts = SavedRecordFacts & { server: ServerRecord };

type MemberRecordState = {
  record: ShownRecord | null;
  isLoading: boolean;
  /** Why there is no live record. */
  failure: ApiFailureKind | null;
  /** The id that the server gave a member who was queued when the link was made. */
  sentAs: string | null;
  reloadLive: () => void;
  reloadSaved: () => void;
};

/** The server's record, with the visits that wait on this phone; until it is there, and without it, the one on this phone. */
export function useMemberRecord({ server: { live, reloadLive }, ...facts }: MemberRecordFacts): MemberRecordState {
  const { saved, reloadSaved } = useSavedRecord(facts);
  const isLoading = live.status === "loading" || saved.status === "loading" || facts.snapshot === null;
  // While something is read anew its last answer stays, and with it whatever somebody types into the record's forms.
  const copy = useLastKnown(saved.status === "ready" ? saved.data : null, saved.status === "loading");
  const record = useLastKnown(live.status === "ready" ? live.record : (copy?.record ?? null), isLoading);
  const joined = record?.isLive && copy?.record ? { ...record, visits: joinVisits(record.visits, copy.record.visits) } : record;
  const endVisits = useWaitingCheckOuts(facts.accountId, facts.businessId, copy);
  const listedVisits = endVisits((joined?.visits ?? []).filter(({ id, invalid }) => !invalid || isLocalOptimisticId(id)));
  return {
    record: joined && { ...joined, listedVisits, visits: withoutInvalid(listedVisits) },
    isLoading,
    failure: live.status === "failed" ? live.kind : null,
    sentAs: copy?.sentAs ?? null,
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
