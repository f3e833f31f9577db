import type { KeyValueBackend } from "./key-value-backend";

/**
 * Answers from memory what was read before. On Android each reading takes several trips to the phone's security hardware, one
 * after the other, and opening a member needs dozens. A write only forgets: the next reading tells what became of it.
 */
export function rememberedKeyStore({ getItem, setItem, deleteItem }: KeyValueBackend): KeyValueBackend {
  const remembered = new Map<string, string | null>();
  let writes = 0;

  async function write(key: string, work: Promise<void>): Promise<void> {
    const forget = () => {
      writes += 1;
      remembered.delete(key);
    };
    forget();
    await work.finally(forget);
  }

  return {
    async getItem(key) {
      const known = remembered.get(key);
      if (known !== undefined) return known;
      const writesBefore = writes;
      const value = await getItem(key);
      if (writesBefore === writes) remembered.set(key, value);
      return value;
    },
    setItem: (key, value) => write(key, setItem(key, value)),
    deleteItem: (key) => write(key, deleteItem(key)),
  };
}
