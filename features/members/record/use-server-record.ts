import { useCallback, useRef } from "react";
import { type ApiFailureKind, readApiOutcome } from "@/api/api-outcome";
import { countSaved, isMissing, noteShown } from "@/api/saves";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { oneAhead } from "@/ui/loading/one-ahead";
import { useLiveRun } from "@/ui/loading/use-live-run";
import { useAnsweredAgain } from "@/ui/loading/use-outdated";
import type { MemberRecord, PanelRead } from "./member-record";
import { readLiveRecord } from "./read-live-record";

type LiveRecord =
  | { status: "loading" }
  /** `lacksSave`: a panel without an answer may not show what staff have saved since. */
  | { status: "ready"; record: MemberRecord; lacksSave: boolean }
  | { status: "failed"; kind: ApiFailureKind };

export type ServerRecord = {
  live: LiveRecord;
  /** See `MissingSave`. */
  lacksSave: boolean;
  reloadLive: () => void;
  /** See `OpenRecord`. */
  amend: (change: (record: MemberRecord) => MemberRecord) => void;
};

const LOADING = { status: "loading" } as const;

/** One member's record by the server, once it may be asked for. */
export function useServerRecord({ businessId, memberId, mayAsk }: { businessId: string; memberId: string; mayAsk: boolean }): ServerRecord {
  /** `saves`: of how many of staff's saves all of its panels can know, and `answered` those that were answered. */
  const last = useRef<{ record: MemberRecord; saves: number; answered: number } | null>(null);
  const reads = useRef({ memberId, ahead: oneAhead() });
  const readLast = () => (last.current?.record.member.id === memberId ? last.current.record : null);
  const read = async (): Promise<LiveRecord> => {
    if (!mayAsk) return LOADING;
    // The server would refuse the id of a member who waits on this phone.
    if (isLocalOptimisticId(memberId)) return { status: "failed", kind: "server" };
    if (reads.current.memberId !== memberId) reads.current = { memberId, ahead: oneAhead() };
    const { all, one } = reads.current.ahead;
    const saves = countSaved();
    const before = last.current;
    const outcome = await readApiOutcome(() => all(() => readLiveRecord(businessId, memberId, readLast, one)));
    if (!outcome.ok) return { status: "failed", kind: outcome.kind };
    const record = outcome.data;
    const known = unansweredOf(record).length > 0 && readLast() ? last.current!.saves : saves;
    // What a save has amended since knows more, and is what stands there if the next read fails.
    const isFromBefore = last.current !== before && countSaved() > saves;
    if (!isFromBefore) last.current = { record, saves: known, answered: saves };
    return { status: "ready", record, lacksSave: isMissing(known) };
  };
  const run = useLiveRun<LiveRecord>(read, [businessId, memberId, mayAsk], LOADING, { isNoAnswer });
  const { amend: amendResult } = run;
  const take = useCallback(
    (change: (record: MemberRecord) => MemberRecord) => {
      // An answer that comes late must not change the next member's record.
      const changed = (record: MemberRecord) => (record.member.id === memberId ? change(record) : record);
      if (last.current) {
        const { saves, answered } = last.current;
        const record = changed(last.current.record);
        last.current = { record, saves: unansweredOf(record).length > 0 ? saves : answered, answered };
      }
      amendResult((held) => (held.status === "ready" ? { ...held, record: changed(held.record) } : held));
    },
    [amendResult, memberId],
  );
  const unanswered = run.result.status === "ready" ? unansweredOf(run.result.record) : [];
  useAnsweredAgain(() => askPanels(unanswered, take), unanswered.length > 0);
  const amend: ServerRecord["amend"] = useCallback(
    (change) => {
      noteShown();
      take(change);
    },
    [take],
  );
  const hasOldPanel = run.result.status === "ready" && run.result.lacksSave && unanswered.length > 0;
  return { live: run.result, lacksSave: run.lacksSave || hasOldPanel, reloadLive: run.reload, amend };
}

const unansweredOf = (record: MemberRecord): readonly PanelRead[] => (record.isLive ? record.unanswered : []);

const isNoAnswer = (outcome: LiveRecord): boolean => outcome.status === "failed" && (outcome.kind === "unavailable" || outcome.kind === "server");

/** One after the other, up to the first that gets no answer again: its turn comes last the next time. */
async function askPanels(reads: readonly PanelRead[], take: ServerRecord["amend"]): Promise<boolean> {
  for (const read of reads) {
    const facts = await read().catch(() => null);
    // What has been read anew meanwhile knows more.
    take((record) => {
      if (!record.isLive || !record.unanswered.includes(read)) return record;
      const others = record.unanswered.filter((other) => other !== read);
      return { ...record, ...facts, unanswered: facts ? others : [...others, read] };
    });
    if (!facts) return false;
  }
  return true;
}
