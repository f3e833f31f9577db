import { changeFeed } from "./change-feed";
import type { FeedEntity, RecordKind, Stored } from "./record-kind";
import { type RefusalReason, refuse } from "./refusal";
import type { Store } from "./store";

/** The records as one call sees them: those of its gym, and the shared ones. */
export class Records {
  constructor(
    private readonly store: Store,
    private readonly gymId: string | null,
    /** Off while a sample gym is made: nobody has a copy of it yet. */
    private readonly feeding = true,
  ) {}

  get<T extends Stored>(kind: RecordKind<T>, id: string | null | undefined): T | undefined {
    return id ? this.collection(kind).get(id) : undefined;
  }

  /** The record, or a refusal with 404 and the given reason ("branch not found"). */
  need<T extends Stored>(kind: RecordKind<T>, id: string, reason: RefusalReason): T {
    return this.collection(kind).get(id) ?? refuse(404, reason);
  }

  /** All records, the oldest first. */
  all<T extends Stored>(kind: RecordKind<T>): T[] {
    return this.collection(kind).all();
  }

  /** The records whose fields have all the given values, the oldest first. */
  where<T extends Stored>(kind: RecordKind<T>, match: Partial<T>): T[] {
    return this.collection(kind).where(match);
  }

  /** The records with a time between two instants, both included, the oldest record first. */
  between<T extends Stored>(kind: RecordKind<T>, field: keyof T & string, from: number, to: number): T[] {
    return this.collection(kind).between(field, from, to);
  }

  /** Stores a new record, or replaces the one with its id. Records are never changed in place. */
  put<T extends Stored>(kind: RecordKind<T>, record: T): T {
    this.store.put(kind, this.gymOf(kind), record);
    this.feed(kind, record);
    return record;
  }

  remove<T extends Stored>(kind: RecordKind<T>, id: string): void {
    const record = this.get(kind, id);
    if (!record) return;
    this.store.remove(kind, this.gymOf(kind), id);
    this.feed(kind, record);
  }

  /** The same records as seen by another gym. */
  of(gymId: string): Records {
    return new Records(this.store, gymId, this.feeding);
  }

  private feed<T extends Stored>(kind: RecordKind<T>, record: T): void {
    if (!this.feeding) return;
    for (const [entity, field] of Object.entries(kind.feeds) as [FeedEntity, keyof T][]) {
      const id = record[field];
      if (typeof id === "string") changeFeed(this).changed(entity, id);
    }
  }

  private collection<T extends Stored>(kind: RecordKind<T>) {
    return this.store.collection(kind, this.gymOf(kind));
  }

  private gymOf<T extends Stored>(kind: RecordKind<T>): string {
    if (kind.shared) return "";
    if (this.gymId === null) throw new Error(`"${kind.name}" belongs to a gym, and this call has none: use of(gymId).`);
    return this.gymId;
  }
}
