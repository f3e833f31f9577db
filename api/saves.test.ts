/*
 * Counts how often one mock listener is called as saves end. A save without a batch tells the
 * listeners once its call settles; one with a batch leaves its news there until the batch is told.
 * What the listener returns becomes the read that `whenRead` waits for.
 */
import { asOneSave, countSaved, noteSave, type SaveBatch, subscribeSaves, whenRead } from "./saves";

const heard = jest.fn();
let stop: () => void;
beforeEach(() => {
  heard.mockReset();
  stop = subscribeSaves(heard);
});
afterEach(() => stop());

const save = (batch?: SaveBatch) => noteSave(async () => "answer", batch);

test("a save is heard of when it has ended, however it did", async () => {
  // The inner check runs during the call, before its end is told.
  await expect(noteSave(async () => expect(heard).not.toHaveBeenCalled())).resolves.toBeUndefined();
  expect(heard).toHaveBeenCalledTimes(1);
  await expect(noteSave(() => Promise.reject(new Error("No answer")))).rejects.toThrow("No answer");
  expect(heard).toHaveBeenCalledTimes(2);
});

test("a refusal over plain HTTP is an answer, but no save", async () => {
  // The count belongs to the module and runs on from test to test, so only its difference means
  // anything.
  const before = countSaved();
  for (const status of [503, 409]) await noteSave(async () => new Response(null, { status }));
  expect(countSaved()).toBe(before);
  await noteSave(async () => Response.json({}));
  expect(countSaved()).toBe(before + 1);
});

test("a batch is heard of once, an empty one not at all, and a long one also while it goes on", async () => {
  await asOneSave(async () => undefined);
  expect(heard).not.toHaveBeenCalled();
  await asOneSave(async (batch) => [await save(batch), await save(batch)]);
  expect(heard).toHaveBeenCalledTimes(1);
  await asOneSave(async (batch) => {
    await save(batch);
    // Empties the batch, so its end tells only of the save that follows: the calls go from 1 to 2
    // here and to 3 at the end.
    batch.tell();
    expect(heard).toHaveBeenCalledTimes(2);
    await save(batch);
  });
  expect(heard).toHaveBeenCalledTimes(3);
});

test("a save beside a batch is heard of at once", async () => {
  await asOneSave(async (batch) => {
    await save(batch);
    await save();
    expect(heard).toHaveBeenCalledTimes(1);
  });
  expect(heard).toHaveBeenCalledTimes(2);
});

test("whoever says that it is saved waits for the screen to read again, and three seconds at most", async () => {
  jest.useFakeTimers();
  const read = Promise.withResolvers<void>();
  heard.mockReturnValue(read.promise);
  const said: string[] = [];
  const saveAndSay = async (what: string) => {
    await save();
    await whenRead();
    said.push(what);
  };
  void saveAndSay("quickly");
  await jest.advanceTimersByTimeAsync(100);
  expect(said).toEqual([]);
  read.resolve();
  await jest.advanceTimersByTimeAsync(0);
  expect(said).toEqual(["quickly"]);

  // This read never ends, so only the timer of 3000 ms can let the second text through.
  heard.mockReturnValue(new Promise(() => {}));
  void saveAndSay("slowly");
  await jest.advanceTimersByTimeAsync(2999);
  expect(said).toHaveLength(1);
  await jest.advanceTimersByTimeAsync(1);
  expect(said).toEqual(["quickly", "slowly"]);
  jest.useRealTimers();
});
