import { readFailure } from "@/api/read-failure";
import { ForeignAnswerError } from "@/api/server-answers";
import type { ApiClient } from "@/api/staff-api";
import { isScopeWipedError } from "@/data/local/engine-db";
import type { PullStore } from "@/data/local/staff-db";
import { readOutboxCounts } from "@/data/local/unsent-saves";
import { listPendingOutbox, markOutboxNeedsAttention, markOutboxSending, releaseOutboxToPending, requeueStuckSending } from "./outbox";
import type { OutboxItem } from "./outbox-item";
import { refusalReason } from "./replay-refusals";
import { prepareRequest } from "./replay-requests";

/**
 * One run sends a scope's waiting saves, oldest first and one at a time, each under its own key:
 *   accepted  the server's id is stored, the local rows go, and the run goes on
 *   refused   by the phone or the server: staff decide, and the run goes on
 *   deferred  put back, because it needs a new member or a visit that is not accepted yet, or because the server keeps
 *             failing over it: passed over for the rest of the run
 *   retryable put back, for want of an answer: the run waits once and ends
 *   expired   put back, because nobody is signed in: the run ends
 *   inactive  put back, because this scope may no longer send: the run ends
 * A run may end anywhere, also with the application. The next one repeats what is open under the same keys, and the server
 * answers a repeated key with its first outcome.
 */
export type ReplaySeams = {
  /** Runs one step on the scope's database; fails once the scope was wiped since the run began. */
  runInDb: <Result>(work: (store: PullStore) => Promise<Result>) => Promise<Result>;
  /** The client of the scope's gym. */
  api: ApiClient;
  isOnline: () => Promise<boolean>;
  nowMs: () => number;
  sleep: (ms: number) => Promise<void>;
  /** How long to wait after so many failures in a row. */
  backoffAttempt: (failures: number) => number;
  /** Whether this scope may send now. */
  maySend: () => Promise<boolean>;
  /** Called with each accepted save: the copy lacks it until it is pulled. */
  notifyPulled: (itemId: string) => void;
  maxItems?: number;
};

export type ReplayResult = {
  /**
   * - inactive: this scope may not send now
   * - done: nothing is left for now
   * - deferred: the network or the server failed; worth another run
   * - auth-expired: somebody has to sign in first
   */
  status: "inactive" | "done" | "deferred" | "auth-expired";
  sent: number;
  needsAttention: number;
};

type SendOutcome = "sent" | "refused" | "deferred" | "auth-expired" | "inactive" | "retryable";

const MAX_ITEMS = 50;
/** How often an item may fail at the server before the saves behind it go on without it. */
const PATIENT_ATTEMPTS = 4;

export async function replayOutbox(seams: ReplaySeams): Promise<ReplayResult> {
  let sent = 0;
  let needsAttention = 0;
  const end = (status: ReplayResult["status"]): ReplayResult => ({ status, sent, needsAttention });

  if (!(await seams.maySend())) return end("inactive");
  await seams.runInDb(requeueStuckSending);
  const deferred = new Set<string>();
  for (let taken = 0; taken < (seams.maxItems ?? MAX_ITEMS); taken += 1) {
    if (!(await seams.maySend())) return end("inactive");
    if (!(await seams.isOnline())) return end(sent + needsAttention > 0 ? "deferred" : "done");
    const item = await seams.runInDb((store) => takeNext(store, deferred));
    if (!item) return end("done");

    const outcome = await sendItem(seams, item);
    switch (outcome) {
      case "sent":
        sent += 1;
        break;
      case "refused":
        needsAttention += 1;
        break;
      case "deferred":
        await putBack(seams, item);
        deferred.add(item.id);
        break;
      case "auth-expired":
      case "inactive":
        await putBack(seams, item);
        return end(outcome);
      case "retryable":
        await putBack(seams, item);
        await seams.sleep(seams.backoffAttempt(1)).catch(() => undefined);
        return end("deferred");
    }
  }
  return end("done");
}

/** The oldest waiting item that was not deferred, marked as sending. Rows that this version cannot read must not hide the ones behind them. */
async function takeNext(store: PullStore, deferred: ReadonlySet<string>): Promise<OutboxItem | null> {
  for (let limit = deferred.size + 1; ; limit *= 2) {
    const item = (await listPendingOutbox(store, limit)).find(({ id }) => !deferred.has(id));
    if (item) {
      await markOutboxSending(store, item.id);
      return { ...item, attempts: item.attempts + 1 };
    }
    if (limit >= (await readOutboxCounts(store)).pending) return null;
  }
}

function putBack({ runInDb }: ReplaySeams, { id }: OutboxItem): Promise<void> {
  return runInDb((store) => releaseOutboxToPending(store, id));
}

async function sendItem(seams: ReplaySeams, item: OutboxItem): Promise<SendOutcome> {
  const request = await seams.runInDb((store) => prepareRequest(store, item, seams.nowMs()));
  if (request.kind === "deferred") return "deferred";
  if (request.kind === "unsendable") return refuse(seams, item, request.reason);
  // Whoever has begun to sign in meanwhile would send it under their name.
  if (!(await seams.maySend())) return "inactive";

  let answer: unknown;
  try {
    answer = await request.send(seams.api);
  } catch (error) {
    return settleFailure(seams, item, error);
  }
  const serverRef = request.serverRefOf(answer);
  // A page that the network put between may look like an answer; only one that names the record is the server's.
  if (!serverRef) return "retryable";
  try {
    await seams.runInDb((store) => request.accept(store, serverRef, answer));
  } catch (error) {
    // The server has the record: whatever the database says, this is no refusal.
    if (isScopeWipedError(error)) throw error;
    return "retryable";
  }
  seams.notifyPulled(item.id);
  return "sent";
}

async function settleFailure(seams: ReplaySeams, item: OutboxItem, error: unknown): Promise<SendOutcome> {
  const failure = readFailure(error);
  switch (failure.kind) {
    case "unauthorized":
      return "auth-expired";
    case "too-many":
      return "retryable";
    case "no-answer":
    case "server": {
      // A firewall may let all saves pass but this one.
      const isHeldUp = failure.kind === "server" || error instanceof ForeignAnswerError;
      return isHeldUp && item.attempts > PATIENT_ATTEMPTS ? "deferred" : "retryable";
    }
    default:
      return refuse(seams, item, refusalReason(item.kind, failure));
  }
}

async function refuse({ runInDb }: ReplaySeams, { id }: OutboxItem, reason: string): Promise<"refused"> {
  await runInDb((store) => markOutboxNeedsAttention(store, id, reason));
  return "refused";
}
