import { useCallback, useRef } from "react";
import { type ApiFailureKind, readApiOutcome } from "@/api/api-outcome";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { useLiveRun } from "@/ui/loading/use-live-run";
import type { MemberRecord } from "./member-record";
import { type FailedRead, readLiveRecord } from "./read-live-record";

type LiveRecord = { status: "loading" } | { status: "ready"; record: MemberRecord } | { status: "failed"; kind: ApiFailureKind };

export type ServerRecord = {
  live: LiveRecord;
  /** The newest read got no answer: a record that is there is from before. */
  isUnanswered: boolean;
  reloadLive: () => void;
  /** See `OpenRecord`. */
  amend: (change: (record: MemberRecord) => MemberRecord) => void;
};

const LOADING = { status: "loading" } as const;

/** One member's record by the server, once it may be asked for. */
export function useServerRecord({ businessId, memberId, mayAsk }: { businessId: string; memberId: string; mayAsk: boolean }): ServerRecord {
  const last = useRef<MemberRecord | null>(null);
  const failed = useRef<FailedRead>({ memberId, ask: null });
  const read = async () => {
    if (!mayAsk) return LOADING;
    if (failed.current.memberId !== memberId) failed.current = { memberId, ask: null };
    const known = last.current?.member.id === memberId ? last.current : null;
    const outcome = await readServerRecord(businessId, memberId, known, failed.current);
    if (outcome.status === "ready") last.current = outcome.record;
    return outcome;
  };
  const run = useLiveRun<LiveRecord>(read, [businessId, memberId, mayAsk], LOADING, { isNoAnswer, staysAfterSaves: true });
  const { amend: amendResult } = run;
  const amend = useCallback(
    (change: (record: MemberRecord) => MemberRecord) => {
      // An answer that comes late must not change the next member's record.
      const changed = (record: MemberRecord) => (record.member.id === memberId ? change(record) : record);
      if (last.current) last.current = changed(last.current);
      amendResult((held) => (held.status === "ready" ? { ...held, record: changed(held.record) } : held));
    },
    [amendResult, memberId],
  );
  return { live: run.result, isUnanswered: run.isUnanswered, reloadLive: run.reload, amend };
}

const isNoAnswer = (outcome: LiveRecord): boolean => outcome.status === "failed" && (outcome.kind === "unavailable" || outcome.kind === "server");

async function readServerRecord(businessId: string, memberId: string, last: MemberRecord | null, failed: FailedRead): Promise<LiveRecord> {
  // The server would refuse the id of a member who waits on this phone.
  if (isLocalOptimisticId(memberId)) return { status: "failed", kind: "server" };
  const outcome = await readApiOutcome(() => readLiveRecord(businessId, memberId, last, failed));
  return outcome.ok ? { status: "ready", record: outcome.data } : { status: "failed", kind: outcome.kind };
}
