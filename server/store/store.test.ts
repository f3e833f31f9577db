/*
 * Checks the store mostly through `Records`, the way callers use it: order and separation of gyms
 * across a restart, the lock on the file, the undoing of a failed write, and the order of the
 * change feed. Tests that reopen a file or need its lock share one temporary folder, each with a
 * file name of its own.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { changeFeed } from "./change-feed";
import { recordKind } from "./record-kind";
import { Records } from "./records";
import { Store } from "./store";

type Note = { id: string; memberId: string; text: string };
/**
 * A put or removal of a note reports its `memberId` to the feed as a changed member, so the feed
 * tests expect member ids, not note ids.
 */
const notes = recordKind<Note>("notes", { indexes: ["memberId"], feeds: { member: "memberId" } });

const folder = mkdtempSync(join(tmpdir(), "tovrek-store-"));
afterAll(() => rmSync(folder, { recursive: true }));

const note = (id: string, memberId: string, text = id): Note => ({ id, memberId, text });
const textsOf = (found: Note[]) => found.map(({ text }) => text);

test("records outlive a restart in their order, each in its own gym", () => {
  const file = join(folder, "restart.sqlite");
  const first = new Store(file);
  first.write(() => {
    const gym = new Records(first, "gym");
    // The ids are out of alphabetical order on purpose: sorting by id would give a, b, c and fail
    // the check.
    for (const id of ["c", "a", "b"]) gym.put(notes, note(id, "m"));
    gym.put(notes, note("a", "other"));
    // Replacing a record keeps its place, because the upsert updates only the value: "a again"
    // stays between c and b.
    gym.put(notes, note("a", "m", "a again"));
    gym.of("second").put(notes, note("a", "m", "elsewhere"));
  });
  const check = (store: Store) => {
    expect(textsOf(new Records(store, "gym").where(notes, { memberId: "m" }))).toEqual(["c", "a again", "b"]);
    expect(textsOf(new Records(store, "second").all(notes))).toEqual(["elsewhere"]);
  };
  check(first);
  // The file is locked until this close; opening it again before would throw.
  first.close();
  const second = new Store(file);
  check(second);
  second.close();
});

test("a file serves one server at a time", () => {
  const file = join(folder, "shared.sqlite");
  const first = new Store(file);
  expect(() => new Store(file)).toThrow("Another server works with the data file");
  first.close();
  new Store(file).close();
});

test("a failed write changes neither memory nor file nor feed", () => {
  const store = new Store(join(folder, "failed.sqlite"));
  const gym = new Records(store, "gym");
  store.write(() => gym.put(notes, note("a", "m")));
  const { sequence } = changeFeed(gym).position;
  const failing = () =>
    store.write(() => {
      gym.put(notes, note("a", "m", "changed"));
      gym.put(notes, note("b", "m"));
      // By now memory and the open transaction both hold the changes, so the throw has something
      // to undo in each.
      gym.remove(notes, "a");
      throw new Error("halfway");
    });
  expect(failing).toThrow("halfway");
  expect(textsOf(gym.where(notes, { memberId: "m" }))).toEqual(["a"]);
  expect(changeFeed(gym).since(sequence)).toEqual([]);
  // A further write shows that the store is usable after a rollback, and that b did not come back.
  store.write(() => gym.put(notes, note("c", "m")));
  expect(textsOf(gym.all(notes))).toEqual(["a", "c"]);
  store.close();
});

test("the feed names each changed entity once, the latest change last", () => {
  const store = new Store(":memory:");
  const gym = new Records(store, "gym");
  store.write(() => {
    gym.put(notes, note("1", "anna"));
    gym.put(notes, note("2", "bela"));
  });
  const { era, sequence } = changeFeed(gym).position;
  store.write(() => {
    gym.put(notes, note("3", "bela"));
    gym.remove(notes, "1");
    // The second change of bela comes after anna's, so bela moves behind anna instead of keeping
    // its earlier place.
    gym.put(notes, note("4", "bela"));
  });
  expect(
    changeFeed(gym)
      .since(sequence)
      .map(({ entityId }) => entityId),
  ).toEqual(["anna", "bela"]);
  expect(changeFeed(gym).position.era).toBe(era);
  store.close();
});
