import { withScopeReader } from "@/data/local/readers";
import type { Scope } from "@/data/local/scopes/scope-store";
import { checkOfflineWriteAllowed, OfflineGateError, readOfflineWriteAccess } from "@/data/outbox/offline-save-rights";
import { enqueueOfflineWrite } from "@/data/outbox/outbox-db";
import type { OutboxEnqueue } from "@/data/outbox/outbox-item";
import { startSync } from "@/data/outbox/start-sync";
import { savedSoon } from "@/platform/network/silent-connection";

export type Kept =
  | { kind: "queued" }
  /** This phone's copy says that the staff member lacks the right. */
  | { kind: "refused"; message: string }
  /** The phone could not store it; the message is for staff, where there is one. */
  | { kind: "failed"; message?: string };

/** Puts a save into the outbox, unless the phone's copy speaks against it. Without a readable copy the server decides later. */
export async function keepOnPhone(scope: Scope, entry: OutboxEnqueue, branchId?: string): Promise<Kept> {
  const check = await withScopeReader(scope.accountId, scope.businessId, async (store) =>
    checkOfflineWriteAllowed(await readOfflineWriteAccess(store), entry.kind, branchId),
  );
  if (check && !check.ok) return { kind: "refused", message: check.message };
  startSync();
  try {
    await enqueueOfflineWrite(scope, entry);
    return { kind: "queued" };
  } catch (error) {
    return { kind: "failed", message: error instanceof OfflineGateError ? error.message : undefined };
  }
}

type SendOrKeep<Answer, Failure> = {
  /** Null when the server cannot know the member yet; the outbox sends them first. */
  live: (() => Promise<Answer>) | null;
  /** Null when nobody can tell whether the server has it: the phone may then keep it. */
  classify: (error: unknown) => Failure | null;
  /** Keeps it under the same request key, so that it counts once. */
  keep: () => Promise<Kept>;
};

export type SentOrKept<Answer, Failure> = { kind: "saved"; answer: Answer } | { kind: "failed"; failure: Failure } | { kind: "unanswered"; kept: Kept };

/** Live first, then the outbox. Never fails. */
export async function sendOrKeep<Answer, Failure>({ live, classify, keep }: SendOrKeep<Answer, Failure>): Promise<SentOrKept<Answer, Failure>> {
  if (!live) return { kind: "unanswered", kept: await keep() };
  try {
    return { kind: "saved", answer: await savedSoon(live()) };
  } catch (error) {
    const failure = classify(error);
    return failure === null ? { kind: "unanswered", kept: await keep() } : { kind: "failed", failure };
  }
}
