import type { Stored } from "./record-kind";

/** The records of one kind and gym, in the order in which they were first stored. Records never change: a change replaces one. */
export class Collection<T extends Stored> {
  private readonly records = new Map<string, T>();
  private readonly positions = new Map<string, number>();
  private readonly byField = new Map<keyof T, Map<unknown, Set<string>>>();
  private nextPosition = 0;

  constructor(indexes: readonly (keyof T)[]) {
    for (const field of indexes) this.byField.set(field, new Map());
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
    const indexed = wanted.find(([field]) => this.byField.has(field));
    const candidates = indexed ? this.withValue(indexed[0], indexed[1]) : this.all();
    return candidates.filter((record) => wanted.every(([field, value]) => record[field] === value));
  }

  put(record: T): void {
    const earlier = this.records.get(record.id);
    this.records.set(record.id, Object.freeze(record));
    if (!earlier) this.positions.set(record.id, this.nextPosition++);
    for (const [field, ids] of this.byField) {
      if (earlier && earlier[field] === record[field]) continue;
      if (earlier) ids.get(earlier[field])?.delete(record.id);
      const sameValue = ids.get(record[field]);
      if (sameValue) sameValue.add(record.id);
      else ids.set(record[field], new Set([record.id]));
    }
  }

  remove(id: string): void {
    const earlier = this.records.get(id);
    if (!earlier) return;
    this.records.delete(id);
    this.positions.delete(id);
    for (const [field, ids] of this.byField) ids.get(earlier[field])?.delete(id);
  }

  /** An index forgets the order when a record's value changes and changes back. */
  private withValue(field: keyof T, value: unknown): T[] {
    const ids = [...(this.byField.get(field)?.get(value) ?? [])];
    return ids.sort((a, b) => this.position(a) - this.position(b)).map((id) => this.records.get(id) as T);
  }

  private position(id: string): number {
    return this.positions.get(id) ?? 0;
  }
}
