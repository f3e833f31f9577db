import { useState } from "react";
import type { Scope } from "@/data/local/scopes/scope-store";
import { untilPaused } from "@/data/local/sync/retry-pause";
import { pullNow } from "@/data/local/sync/sync-engine";
import { outboxKindLabel } from "@/data/outbox/kinds/offline-kinds";
import { discardOutboxEntry, retryOutboxEntry, triggerOutboxReplay } from "@/data/outbox/outbox-db";
import type { OutboxItem } from "@/data/outbox/outbox-item";
import { useOutboxList } from "@/data/outbox/use-outbox";
import { useSave } from "@/data/saves/use-save";
import { announce } from "@/platform/page/announce";
import { runRefreshTasks } from "@/ui/loading/refresh-tasks";

/** How many unfinished saves the phone lists at most; a refused one may stand behind them. */
const LONGEST_LIST = 200;

const ACTIONS = {
  retry: { run: (scope: Scope, item: OutboxItem) => retryOutboxEntry(scope, item.id), failure: "Retry could not start on this phone. Try again." },
  discard: { run: discardOutboxEntry, failure: "Discard failed on this phone. Try again." },
};

/** The saves that the server refused, and what staff do with them, one at a time. */
export function useRefusedSaves(scope: Scope) {
  const { items, status, refresh } = useOutboxList(scope.accountId, scope.businessId);
  const [busy, setBusy] = useState<OutboxItem | null>(null);
  const [confirmingId, setConfirmingId] = useState<string | null>(null);
  const { problem, save } = useSave({ title: "Needs attention", isKept: true });

  const act = async (action: keyof typeof ACTIONS, item: OutboxItem) => {
    setBusy(item);
    const { run, failure } = ACTIONS[action];
    const failed = await run(scope, item).then(
      () => false,
      () => true,
    );
    // Read before the buttons come back, so that none of them belongs to a save that is settled.
    const unsent = await refresh();
    setBusy(null);
    if (failed) return failure;
    if (action === "discard") {
      setConfirmingId(null);
      return null;
    }
    const kept = unsent?.find(({ id }) => id === item.id);
    if (kept?.state === "needsAttention") return `Refused again: ${kept.lastError}`;
    if (unsent && !kept) announce("Saved.");
    return null;
  };
  const settle = (action: keyof typeof ACTIONS, item: OutboxItem, member: string | null) =>
    save(() => act(action, item), { about: [outboxKindLabel(item.kind), member].filter(Boolean).join(", ") });

  // A save that is being sent again stays as it was until it is known what came of it.
  const refused = items.map((item) => (item.id === busy?.id ? busy : item)).filter(({ state }) => state === "needsAttention");
  return {
    refused,
    isUnreadable: status === "failed",
    isAllClear: status === "ready" && refused.length === 0 && items.length < LONGEST_LIST,
    busyId: busy?.id ?? null,
    confirmingId,
    problem,
    /** `member` names whom the save is about, where that is known. */
    retry: (item: OutboxItem, member: string | null) => settle("retry", item, member),
    discard: (item: OutboxItem, member: string | null) => settle("discard", item, member),
    setConfirmingId,
    refresh,
    /** Sends what waits and reads the gym anew. */
    resend: () => runRefreshTasks([() => triggerOutboxReplay(scope), () => untilPaused(scope, pullNow(scope))]),
  };
}
