/*
 * Tries the rule of request keys on a made-up write, straight against a store in memory, without a
 * server around it. `send` stands for one request; `done` lists the writes that really ran, so a
 * repeated request shows by its absence there. Each test starts with an empty store, which lets
 * them all use the key "a".
 */
import type { Account } from "@/server/records/accounts";
import { branches } from "@/server/records/gyms";
import { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";
import { Store } from "@/server/store/store";
import { type KeyRule, onceByKey } from "./request-keys";

type Input = { requestKey?: string; name: string; expectedAssignmentId?: string };
type Answer = { name: string; token: string | null; replayed: boolean };

let store: Store;
let done: string[];
beforeEach(() => {
  store = new Store(":memory:");
  done = [];
});
afterEach(() => store.close());

/**
 * Path, work and parts of the rule can be replaced one by one. The account is the same throughout
 * and `permit` lets it pass, so rights play no part here.
 */
function send(
  input: Input,
  { path = "gyms.rename", run, ...rule }: Partial<KeyRule<Input, Answer, object>> & { path?: string; run?: () => Answer } = {},
): Answer {
  const call = { records: new Records(store, "gym"), account: { id: "anna" } as Account, now: "2031-03-01T04:30:00.000Z" };
  const write = () => {
    done.push(input.name);
    return { name: input.name, token: "told once", replayed: false };
  };
  // The transaction spans the write and the remembering of its key, so neither is kept without the
  // other.
  return store.write(() => onceByKey({ field: "requestKey", ...rule }, { path, call, input, permit: () => {}, run: run ?? write }));
}

const reused = expect.objectContaining({ status: 409, data: { error: "request_key_reused" } });
const outcomeOf = (work: () => unknown) => {
  try {
    return work();
  } catch (error) {
    return error;
  }
};

// Both requests come down to `["gyms.rename",[["name","Anna"]]]`, as the fields are sorted and the
// key and the assignment left out.
test("the same write gives the first answer again, also after its form refreshed the assignment", () => {
  send({ requestKey: "a", name: "Anna", expectedAssignmentId: "old" });
  expect(send({ expectedAssignmentId: "new", name: "Anna", requestKey: "a" })).toEqual({ name: "Anna", token: "told once", replayed: true });
  expect(done).toEqual(["Anna"]);
});

// Renaming and closing both look under `gyms/a`; with a space of its own, closing looks under
// `gyms.close/a`.
test("a key of another write is refused, in the whole family unless a write keeps its own keys", () => {
  send({ requestKey: "a", name: "Anna" });
  expect(outcomeOf(() => send({ requestKey: "a", name: "Bela" }))).toEqual(reused);
  expect(outcomeOf(() => send({ requestKey: "a", name: "Anna" }, { path: "gyms.close" }))).toEqual(reused);
  send({ requestKey: "a", name: "Carl" }, { path: "gyms.close", space: "gyms.close" });
  expect(done).toEqual(["Anna", "Carl"]);
});

// By default the path is compared too, which would refuse the second way.
test("two ways to the same write share their keys and compare what both know", () => {
  const sameWrite = ({ name }: Input) => ({ name });
  send({ requestKey: "a", name: "Anna" }, { path: "visits.record", sameWrite });
  expect(send({ requestKey: "a", name: "Anna" }, { path: "visits.recordOffline", sameWrite }).replayed).toBe(true);
});

test("a refused write leaves its key unused and nothing behind", () => {
  const refused = () => {
    new Records(store, "gym").put(branches, { id: "b" } as never);
    return refuse(409, "The branch is closed.");
  };
  expect(outcomeOf(() => send({ requestKey: "a", name: "Anna" }, { run: refused }))).toMatchObject({ status: 409 });
  expect(new Records(store, "gym").all(branches)).toEqual([]);
  expect(send({ requestKey: "a", name: "Anna" }).replayed).toBe(false);
});

// The first answer comes straight from the write; only the stored copy has lost its token.
test("what may be told only once is not remembered", () => {
  const remember = (answer: Answer) => ({ ...answer, token: null });
  expect(send({ requestKey: "a", name: "Anna" }, { remember }).token).toBe("told once");
  expect(send({ requestKey: "a", name: "Anna" }, { remember }).token).toBeNull();
  expect(JSON.stringify(store.everything("requestKeys"))).not.toContain("told once");
});
