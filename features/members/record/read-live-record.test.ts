/*
 * Tests `readLiveRecord` against a fake API that logs each call and answers from a table. The
 * tests change single answers to see what a failing read costs, which reads can be repeated, and
 * in what order calls go out. Both the log and the table are shared by the whole suite and set
 * back before each test.
 */
import { oneAhead } from "@/ui/loading/one-ahead";
import { readLiveRecord } from "./read-live-record";

const calls: string[] = [];
const mockAnswers: Record<string, unknown> = {};
/**
 * The path is logged before the first `await`, so a call shows in `calls` as soon as it is made.
 * The answer is looked up after it, and an `Error` in the table is thrown instead of returned.
 */
const mockCall = async (path: string) => {
  calls.push(path);
  await Promise.resolve();
  const answer = mockAnswers[path];
  if (answer instanceof Error) throw answer;
  return answer;
};
// Two nested proxies turn `gymApi().members.get(…)` into the path "members.get" and drop the
// arguments. Jest lifts this call above the imports and lets the factory refer to outer variables
// whose names start with "mock", so `mockCall` must keep that prefix.
jest.mock("@/api/gym-api", () => ({
  gymApi: () => new Proxy({}, { get: (_, area: string) => new Proxy({}, { get: (__, name: string) => () => mockCall(`${area}.${name}`) }) }),
}));

/**
 * The status is what tells a refusal (403) from a server failure (500, 503); a lost network is a
 * plain `TypeError` without one.
 */
const refusal = (status: number) => Object.assign(new Error("refused"), { status });

// The array is emptied in place because `mockCall` holds on to it. The answers below cover each
// path that a test replaces, so no change leaks into the next test.
beforeEach(() => {
  calls.length = 0;
  Object.assign(mockAnswers, {
    "members.get": { id: "m", homeBranchId: "north" },
    "members.referral": { referral: null },
    "membershipPeriods.list": { periods: [] },
    "attendanceVisits.list": { visits: [] },
    "branches.list": [],
    "attendanceVisits.context": { businessTimezone: "Asia/Kolkata" },
    "memberPasses.list": { events: [] },
    "memberNotes.list": { notes: [] },
    "measurementPermissions.access": { canRecord: true },
    "accessGrants.entitlement": { state: "paid" },
    "membershipPayments.memberHistory": { payments: [] },
    "bodyMeasurements.list": { measurements: [] },
    "memberPhotos.list": { photos: [{ id: "photo" }] },
  });
});

test("a gym in a zone that this phone does not know can be read", async () => {
  mockAnswers["attendanceVisits.context"] = { businessTimezone: "Atlantis/Harbour" };
  expect(await readLiveRecord("gym", "m")).toMatchObject({ timezone: "UTC", photoIds: ["photo"] });
});

test("a read of one panel costs that panel at most its news, and only a refusal counts as missing access", async () => {
  for (const path of ["memberPasses.list", "memberNotes.list", "accessGrants.entitlement", "memberPhotos.list"]) mockAnswers[path] = refusal(500);
  mockAnswers["membershipPayments.memberHistory"] = refusal(403);
  expect(await readLiveRecord("gym", "m")).toMatchObject({
    passes: null,
    notes: null,
    entitlement: null,
    photoIds: null,
    payments: null,
    paymentsDenied: true,
  });
  // Stands for the record read before. After a 500 the old notes are kept but the passes are not,
  // and a 403 clears payments and entitlement whatever was known.
  const last = { payments: "of before", notes: "of before", passes: "of before", entitlement: "of before" } as never;
  mockAnswers["accessGrants.entitlement"] = refusal(403);
  expect(await readLiveRecord("gym", "m", () => last)).toMatchObject({ payments: null, notes: "of before", passes: null, entitlement: null });
  // The branches belong to the record itself, not to one panel, so their failure rejects the whole
  // read.
  mockAnswers["branches.list"] = refusal(500);
  await expect(readLiveRecord("gym", "m")).rejects.toMatchObject({ status: 500 });
});

test("what a panel got no answer to can be asked for again; a refusal is an answer", async () => {
  mockAnswers["memberNotes.list"] = refusal(503);
  mockAnswers["accessGrants.entitlement"] = new TypeError("Network request failed");
  mockAnswers["membershipPayments.memberHistory"] = refusal(403);
  const record = await readLiveRecord("gym", "m");
  // `unanswered` exists on a live record alone, so the check is needed for the types; an empty
  // list would make the next step fail.
  const unanswered = record.isLive ? record.unanswered : [];
  calls.length = 0;
  await expect(unanswered[0]!()).rejects.toMatchObject({ status: 503 });
  mockAnswers["memberNotes.list"] = { notes: ["note"] };
  mockAnswers["accessGrants.entitlement"] = refusal(403);
  // Asked again, the notes arrive, and the entitlement's 403 resolves to null instead of
  // rejecting. The refused payments are not in the list at all.
  expect(await Promise.all(unanswered.map((read) => read()))).toEqual([{ notes: ["note"] }, { entitlement: null }]);
  // The notes were asked for twice, once failing and once answered, and the entitlement once.
  expect(calls).toEqual(["memberNotes.list", "memberNotes.list", "accessGrants.entitlement"]);
});

test("only what needs another answer waits for one", async () => {
  mockAnswers["members.referral"] = { referral: { referrerMemberId: "r" } };
  const record = readLiveRecord("gym", "m");
  // Read before any `await`, so it counts just the calls that went out without waiting for an
  // answer.
  const atOnce = calls.length;
  await record;
  // The entitlement waits for the member's home branch, the measurements for the permission. The
  // `members.get` here is a second one, for the referrer, whose id comes with the referral.
  // Sorting leaves their order among themselves open.
  expect(calls.slice(atOnce).sort()).toEqual(["accessGrants.entitlement", "bodyMeasurements.list", "members.get"]);
});

test("after a failure the read that failed goes ahead alone, and the rest follows once it is answered", async () => {
  // The two functions belong together: `all` wraps the whole read and `one` is handed to it, and
  // the same pair must serve all three attempts for the failed read to be remembered.
  const { all, one } = oneAhead();
  mockAnswers["branches.list"] = refusal(503);
  await expect(all(() => readLiveRecord("gym", "m", undefined, one))).rejects.toMatchObject({ status: 503 });
  calls.length = 0;
  await expect(all(() => readLiveRecord("gym", "m", undefined, one))).rejects.toMatchObject({ status: 503 });
  // The second attempt stops at the branches, which failed before, and spares the server the other
  // calls.
  expect(calls).toEqual(["branches.list"]);
  mockAnswers["branches.list"] = [];
  expect(await all(() => readLiveRecord("gym", "m", undefined, one))).toMatchObject({ branches: [] });
});

// Without a home branch there is no entitlement to ask for, and without the right to record there
// are no measurements to list; the access then comes back as "explained".
test("nothing is asked for that will not be shown", async () => {
  mockAnswers["members.get"] = { id: "m", homeBranchId: null };
  mockAnswers["measurementPermissions.access"] = { canRecord: false };
  expect(await readLiveRecord("gym", "m")).toMatchObject({ measurementAccess: { kind: "explained" }, measurements: null });
  expect(calls).not.toContain("accessGrants.entitlement");
  expect(calls).not.toContain("bodyMeasurements.list");
});
