import type { KeyValueBackend } from "@/platform/storage/key-value-backend";
import { type Scope, scopeKeyOf } from "./scope-store";

/** How many unsent saves went with a scope's copy. */
export type Loss = number | "unknown";

export function addLosses(one: Loss, other: Loss): Loss {
  return one === "unknown" || other === "unknown" ? "unknown" : one + other;
}

/**
 * The losses of one kind by scope, in memory and in one stored entry, until a screen has shown them.
 * Writes merge with what is stored: entries that nothing has read since the start stay.
 */
export class LossRecord {
  private readonly storageKey: string;
  private readonly losses = new Map<string, Loss>();
  /** Stored entries that the next write removes. */
  private readonly removals = new Set<string>();
  private lastWrite: Promise<void> = Promise.resolve();

  constructor(storageKey: string) {
    this.storageKey = storageKey;
  }

  record(scope: Scope, loss: Loss, backend: KeyValueBackend): Promise<void> {
    const key = scopeKeyOf(scope);
    if (loss !== "unknown" && loss <= 0) this.remove(key);
    else {
      this.losses.set(key, loss);
      this.removals.delete(key);
    }
    return this.persist(backend);
  }

  /** Joins it to what nobody was told yet. Gives the function that takes it back. */
  async add(scope: Scope, loss: Loss, backend: KeyValueBackend): Promise<() => Promise<void>> {
    await this.restore(backend);
    const untold = this.of(scope) ?? 0;
    await this.record(scope, addLosses(untold, loss), backend);
    return () => this.record(scope, untold, backend);
  }

  /** Completes when the write has ended; never fails. */
  persist(backend: KeyValueBackend): Promise<void> {
    this.lastWrite = this.lastWrite.then(() => this.write(backend)).catch(() => undefined);
    return this.lastWrite;
  }

  /** Loads the stored entries that memory lacks, but for those that were told just now; never fails. */
  async restore(backend: KeyValueBackend): Promise<void> {
    for (const [key, loss] of await this.readStored(backend)) {
      if (!this.losses.has(key) && !this.removals.has(key)) this.losses.set(key, loss);
    }
  }

  /** Leaves it on record, for a screen that cannot say it yet. */
  of(scope: Scope): Loss | null {
    return this.losses.get(scopeKeyOf(scope)) ?? null;
  }

  scopesOf(accountId: string): Scope[] {
    const scopes = [...this.losses.keys()].map((key) => {
      const [owner = "", businessId = ""] = key.split("\n");
      return { accountId: owner, businessId };
    });
    return scopes.filter((scope) => scope.accountId === accountId);
  }

  /** Gives a scope's loss once, to its own account alone; another account's entry goes unseen. */
  consume(scope: Scope, accountId: string | null | undefined, backend: KeyValueBackend): Loss | null {
    if (!accountId) return null;
    const key = scopeKeyOf(scope);
    const isOwn = scope.accountId === accountId;
    const loss = isOwn ? (this.losses.get(key) ?? null) : null;
    if (isOwn && loss === null) return null;
    this.remove(key);
    void this.persist(backend);
    return loss;
  }

  /** Removes what memory holds for every other account, or for all of them. */
  keepOnly(accountId: string | null, backend: KeyValueBackend): Promise<void> {
    for (const key of [...this.losses.keys()]) {
      const owner = key.slice(0, key.indexOf("\n"));
      if (!accountId || owner !== accountId) this.remove(key);
    }
    return this.persist(backend);
  }

  private remove(key: string): void {
    this.losses.delete(key);
    this.removals.add(key);
  }

  private async write(backend: KeyValueBackend): Promise<void> {
    const merged = new Map([...(await this.readStored(backend)), ...this.losses]);
    const removed = [...this.removals];
    for (const key of removed) merged.delete(key);
    await backend.setItem(this.storageKey, JSON.stringify(Object.fromEntries(merged)));
    for (const key of removed) this.removals.delete(key);
  }

  private async readStored(backend: KeyValueBackend): Promise<[string, Loss][]> {
    try {
      const stored: unknown = JSON.parse((await backend.getItem(this.storageKey)) ?? "{}");
      if (typeof stored !== "object" || stored === null || Array.isArray(stored)) return [];
      return Object.entries(stored).filter((entry): entry is [string, Loss] => typeof entry[1] === "number" || entry[1] === "unknown");
    } catch {
      return [];
    }
  }
}
