import type { KeyValueBackend } from "./key-value-backend";

/** Longer than any key store takes that still answers. Without an end the application would stand at its first line for ever. */
export const KEY_STORE_LIMIT_MS = 10_000;

/** Fails what the key store does not answer, as if it had refused. */
export function limitedKeyStore({ getItem, setItem, deleteItem }: KeyValueBackend): KeyValueBackend {
  return {
    getItem: (key) => withinLimit(getItem(key)),
    setItem: (key, value) => withinLimit(setItem(key, value)),
    deleteItem: (key) => withinLimit(deleteItem(key)),
  };
}

export function withinLimit<Result>(answering: Promise<Result>): Promise<Result> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const tooLate = new Promise<never>((_result, reject) => {
    timer = setTimeout(() => reject(new Error("The key store does not answer")), KEY_STORE_LIMIT_MS);
  });
  return Promise.race([answering, tooLate]).finally(() => clearTimeout(timer));
}
