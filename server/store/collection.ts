/*
 * Keeps records in memory by id, beside indexes that lead from a field's value or its UTC day to
 * ids. Storing and removing bring the positions and all indexes up to date at once. Lookups take
 * candidates from an index where they can, put them back in stored order and test each record
 * itself.
 */
import type { RecordKind, Stored } from "./record-kind";

const DAY_MS = 86_400_000;

/** The records of one kind and gym, in the order in which they were first stored. Records never change: a change replaces one. */
export class Collection<T extends Stored> {
  private readonly records = new Map<string, T>();
  /**
   * A replaced record keeps its position; one that was removed and is stored again goes to the
   * end.
   */
  private readonly positions = new Map<string, number>();
  private readonly byField = new Map<keyof T, Index<T>>();
  private readonly byDay = new Map<keyof T, Index<T>>();
  private nextPosition = 0;

  constructor({ indexes, days }: Pick<RecordKind<T>, "indexes" | "days">) {
    for (const field of indexes) this.byField.set(field, new Index((record) => record[field]));
    // An empty field given as null is filed under "null", a key that between never asks for.
    for (const field of days) this.byDay.set(field, new Index((record) => dayOf(String(record[field]))));
  }

  get(id: string): T | undefined {
    return this.records.get(id);
  }

  all(): T[] {
    return [...this.records.values()];
  }

  /** The records whose fields have all the given values. */
  where(match: Partial<T>): T[] {
    const wanted = Object.entries(match) as [keyof T, unknown][];
    // Only the first indexed field narrows the search, and the filter below checks the rest.
    // Without one, all records are read.
    const indexed = wanted.find(([field]) => this.byField.has(field));
    const candidates = indexed ? this.inOrder(this.byField.get(indexed[0])?.ids(indexed[1]) ?? []) : this.all();
    return candidates.filter((record) => wanted.every(([field, value]) => record[field] === value));
  }

  /** The records whose time lies between two instants, both included. */
  between(field: keyof T, from: number, to: number): T[] {
    const days = this.byDay.get(field);
    if (!days) throw new Error(`Records are not found by the day of "${String(field)}".`);
    const ids: string[] = [];
    // Starts at midnight UTC: from 22:30 on one day to 01:00 on the next, steps of 24 hours from
    // 22:30 would miss the second day.
    for (let time = Math.floor(from / DAY_MS) * DAY_MS; time <= to; time += DAY_MS) ids.push(...days.ids(dayOf(new Date(time).toISOString())));
    return this.inOrder(ids).filter((record) => {
      const time = Date.parse(String(record[field]));
      return from <= time && time <= to;
    });
  }

  put(record: T): void {
    const earlier = this.records.get(record.id);
    // Freezes the caller's own object, not a copy. The indexes depend on it, since they compute
    // the old key from the earlier record.
    this.records.set(record.id, Object.freeze(record));
    if (!earlier) this.positions.set(record.id, this.nextPosition++);
    for (const index of this.indexes()) index.change(earlier, record);
  }

  remove(id: string): void {
    const earlier = this.records.get(id);
    if (!earlier) return;
    this.records.delete(id);
    this.positions.delete(id);
    for (const index of this.indexes()) index.change(earlier, undefined);
  }

  private indexes(): Index<T>[] {
    return [...this.byField.values(), ...this.byDay.values()];
  }

  /** An index forgets the order when a record's value changes and changes back. */
  private inOrder(ids: Iterable<string>): T[] {
    return [...ids].sort((a, b) => this.position(a) - this.position(b)).map((id) => this.records.get(id) as T);
  }

  private position(id: string): number {
    return this.positions.get(id) ?? 0;
  }
}

/**
 * Maps each key to the ids of the records that have it.
 */
class Index<T extends Stored> {
  private readonly sets = new Map<unknown, Set<string>>();

  constructor(private readonly keyOf: (record: T) => unknown) {}

  ids(value: unknown): Iterable<string> {
    return this.sets.get(value) ?? [];
  }

  /**
   * Without an earlier record the id is added, without a new one it is taken out, and with both it
   * moves if the key differs.
   */
  change(earlier: T | undefined, record: T | undefined): void {
    const [before, after] = [earlier && this.keyOf(earlier), record && this.keyOf(record)];
    if (earlier && record && before === after) return;
    if (earlier) this.sets.get(before)?.delete(earlier.id);
    if (!record) return;
    const sameValue = this.sets.get(after);
    if (sameValue) sameValue.add(record.id);
    else this.sets.set(after, new Set([record.id]));
  }
}

/** In UTC, as all instants are stored. */
const dayOf = (instant: string) => instant.slice(0, 10);
