import type { KeyValueBackend } from "./key-value-backend";

const values = new Map<string, string>();

/** As in `secure-storage.ts`, for as long as the process lives. */
export const secureStorage: KeyValueBackend = {
  getItem: async (key) => values.get(key) ?? null,
  setItem: async (key, value) => {
    values.set(key, value);
  },
  deleteItem: async (key) => {
    values.delete(key);
  },
};

/** A deleted item is gone at once. */
export async function eraseDeletedItems(): Promise<void> {}
