import { readLiveRecord } from "./read-live-record";

const calls: string[] = [];
const mockAnswers: Record<string, unknown> = {};
const mockCall = async (path: string) => {
  calls.push(path);
  await Promise.resolve();
  const answer = mockAnswers[path];
  if (answer instanceof Error) throw answer;
  return answer;
};
jest.mock("@/api/gym-api", () => ({
  gymApi: () => new Proxy({}, { get: (_, area: string) => new Proxy({}, { get: (__, name: string) => () => mockCall(`${area}.${name}`) }) }),
}));

const refusal = (status: number) => Object.assign(new Error("refused"), { status });

beforeEach(() => {
  calls.length = 0;
  Object.assign(mockAnswers, {
    "members.get": { id: "m", homeBranchId: "north" },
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
  expect(await readLiveRecord("gym", "m", null)).toMatchObject({ timezone: "UTC", photoIds: ["photo"] });
});

test("a read of one panel costs that panel at most its news, and only a refusal counts as missing access", async () => {
  for (const path of ["memberPasses.list", "memberNotes.list", "accessGrants.entitlement", "memberPhotos.list"]) mockAnswers[path] = refusal(500);
  mockAnswers["membershipPayments.memberHistory"] = refusal(403);
  expect(await readLiveRecord("gym", "m", null)).toMatchObject({
    passes: null,
    notes: null,
    entitlement: null,
    photoIds: null,
    payments: null,
    paymentsDenied: true,
  });
  const last = { payments: "of before", notes: "of before", passes: "of before", entitlement: "of before" } as never;
  mockAnswers["accessGrants.entitlement"] = refusal(403);
  expect(await readLiveRecord("gym", "m", last)).toMatchObject({ payments: null, notes: "of before", passes: null, entitlement: null });
  mockAnswers["branches.list"] = refusal(500);
  await expect(readLiveRecord("gym", "m", null)).rejects.toMatchObject({ status: 500 });
});

test("only what needs another answer waits for one", async () => {
  mockAnswers["members.referral"] = { referral: { referrerMemberId: "r" } };
  const record = readLiveRecord("gym", "m", null);
  const atOnce = calls.length;
  await record;
  expect(calls.slice(atOnce).sort()).toEqual(["accessGrants.entitlement", "bodyMeasurements.list", "members.get"]);
});

test("after a failure the read that failed goes ahead alone, and the rest follows once it is answered", async () => {
  const failed = { memberId: "m", ask: null };
  mockAnswers["branches.list"] = refusal(503);
  await expect(readLiveRecord("gym", "m", null, failed)).rejects.toMatchObject({ status: 503 });
  calls.length = 0;
  await expect(readLiveRecord("gym", "m", null, failed)).rejects.toMatchObject({ status: 503 });
  expect(calls).toEqual(["branches.list"]);
  mockAnswers["branches.list"] = [];
  expect(await readLiveRecord("gym", "m", null, failed)).toMatchObject({ branches: [] });
});

test("nothing is asked for that will not be shown", async () => {
  mockAnswers["members.get"] = { id: "m", homeBranchId: null };
  mockAnswers["measurementPermissions.access"] = { canRecord: false };
  expect(await readLiveRecord("gym", "m", null)).toMatchObject({ measurementAccess: { kind: "explained" }, measurements: null });
  expect(calls).not.toContain("accessGrants.entitlement");
  expect(calls).not.toContain("bodyMeasurements.list");
});
