/*
 * Puts the memory over a store whose answers are held back, so that a test decides which reads and
 * writes overlap. Calls line up in `open` until `answer` settles them in their order, and the
 * count of reads tells whether the store was asked.
 */
import { rememberedKeyStore } from "./remembered-key-store";

/** Lets the test say when the store answers. */
function slowStore() {
  const entries = new Map<string, string>();
  const open: (() => void)[] = [];
  let reads = 0;
  // The work is done when it is settled, not when it is asked for, so a read sees the entries of
  // that later moment.
  const later = <Result>(work: () => Result) => new Promise<Result>((resolve) => open.push(() => resolve(work())));
  const store = rememberedKeyStore({
    getItem(key) {
      reads += 1;
      return later(() => entries.get(key) ?? null);
    },
    setItem: (key, value) => later(() => void entries.set(key, value)),
    deleteItem: (key) => later(() => void entries.delete(key)),
  });
  const answer = async () => {
    for (const settle of open.splice(0)) settle();
    // Gives the promises that were just settled time to pass their results on.
    await new Promise(setImmediate);
  };
  const read = async (key: string) => {
    const reading = store.getItem(key);
    await answer();
    return reading;
  };
  return { store, answer, read, countReads: () => reads };
}

test("an entry is read once until it is written, and one that is missing too", async () => {
  const { store, answer, read, countReads } = slowStore();
  expect([await read("key"), await read("key"), countReads()]).toEqual([null, null, 1]);
  void store.setItem("key", "new");
  await answer();
  // One read found nothing and one followed the write, which makes 2; the repeated reads add none.
  expect([await read("key"), await read("key"), countReads()]).toEqual(["new", "new", 2]);
  void store.deleteItem("key");
  await answer();
  expect(await read("key")).toBeNull();
});

test("what was read around a write is read again", async () => {
  const { store, answer, read } = slowStore();
  const before = store.getItem("key");
  void store.setItem("key", "new");
  const during = store.getItem("key");
  await answer();
  // The first read is settled ahead of the write and gives null, which must not be remembered over
  // "new".
  expect([await before, await during, await read("key")]).toEqual([null, "new", "new"]);
});

test("a failure is not remembered", async () => {
  let isLocked = true;
  const store = rememberedKeyStore({
    getItem: async () => {
      if (isLocked) throw new Error("locked");
      return "value";
    },
    setItem: async () => undefined,
    deleteItem: async () => undefined,
  });
  await expect(store.getItem("key")).rejects.toThrow("locked");
  isLocked = false;
  expect(await store.getItem("key")).toBe("value");
});
