import { withScopeReader } from "@/data/local/readers";
import { checkOfflineWriteAllowed, readOfflineWriteAccess } from "@/data/outbox/offline-access";
import { buildCheckInEnqueue } from "@/data/outbox/offline-writes";
import { enqueueOfflineWrite } from "@/data/outbox/outbox-db";
import type { CheckInAttempt } from "./attempt-store";

export type UnansweredCheckIn = { accountId: string; businessId: string; memberId: string; attempt: CheckInAttempt; tappedAt: string };

export type QueueOutcome = { kind: "queued" } | { kind: "refused"; message: string } | { kind: "failed" };

/** Keeps a check-in that got no answer, under its own key: should the server have it already, it counts once. */
export async function queueCheckIn({ accountId, businessId, memberId, attempt, tappedAt }: UnansweredCheckIn): Promise<QueueOutcome> {
  const { branchId, requestKey, expectedAssignmentId } = attempt;
  // Without a readable copy nothing speaks against it, and the server decides.
  const check = await withScopeReader(accountId, businessId, async (store) =>
    checkOfflineWriteAllowed(await readOfflineWriteAccess(store), "checkIn", branchId),
  );
  if (check && !check.ok) return { kind: "refused", message: check.message };
  try {
    const entry = buildCheckInEnqueue({ key: requestKey, memberId, branchId, expectedAssignmentId, occurredAt: tappedAt });
    await enqueueOfflineWrite({ accountId, businessId }, entry);
    return { kind: "queued" };
  } catch {
    return { kind: "failed" };
  }
}
