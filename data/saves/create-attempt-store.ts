import type { KeyValueBackend } from "@/platform/storage/key-value-backend";

export type AttemptEntry<Attempt> = {
  /** Fails for an entry that cannot be read safely; such an entry stays as it is. */
  read: () => Promise<Attempt | null>;
  write: (attempt: Attempt) => Promise<void>;
  clear: () => Promise<void>;
};

type AttemptStoreOptions<Attempt> = {
  storage: KeyValueBackend;
  prefix: string;
  /** The attempt of a stored value; fails for anything else. */
  check: (stored: unknown) => Attempt;
};

/** Attempts that must outlive the application, one for each owner: noted before anything is sent, cleared when the outcome is known. */
export function createAttemptStore<Attempt, Owner extends string[]>({ storage, prefix, check }: AttemptStoreOptions<Attempt>) {
  return (...owner: Owner): AttemptEntry<Attempt> => {
    const entry = [prefix, ...owner].join("_");
    return {
      async read() {
        const text = await storage.getItem(entry);
        return text === null ? null : check(JSON.parse(text));
      },
      write: (attempt) => storage.setItem(entry, JSON.stringify(attempt)),
      clear: () => storage.deleteItem(entry),
    };
  };
}

/** The fields of whatever was stored, each still to be checked. */
export function storedFields<Attempt>(stored: unknown): Partial<Record<keyof Attempt, unknown>> {
  return (stored ?? {}) as Partial<Record<keyof Attempt, unknown>>;
}

export function isStoredRequestKey(value: unknown): value is string {
  return typeof value === "string" && value.length >= 1 && value.length <= 128;
}
