/*
 * Runs the live check-in hook against a mocked server and a mocked outbox, while the store of
 * attempts keeps its own code on top of the Node version of secure storage. A test opens the form
 * through openForm, records or lets the form settle the attempt it was opened with, and then looks
 * at the state, at what is still stored and at the calls that went out. The store outlives a form:
 * a second form can pick up what the first one left, and the store has to be emptied before each
 * test.
 */
import { act, renderHook } from "@testing-library/react-native";
import { type Kept, keepOnPhone } from "@/data/saves/send-or-keep";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { type CheckInAttempt, liveCheckInAttemptStore } from "./check-in-attempt-store";
import type { CheckInState } from "./check-in-state";
import { type LiveCheckInProps, useLiveCheckIn } from "./use-live-check-in";

/**
 * Jest lifts the mock factories above this line and lets them name an outer variable only if it
 * begins with "mock". It is read when gymApi() is called, by which time it has its value.
 */
const mockServer = { record: jest.fn(), resolve: jest.fn() };
jest.mock("@/api/gym-api", () => ({ gymApi: () => ({ attendanceVisits: mockServer }) }));
// Only keepOnPhone is replaced. sendOrKeep stays real, so the tests pass through its own choice
// between a refusal and the outbox.
jest.mock("@/data/saves/send-or-keep", () => ({ ...jest.requireActual("@/data/saves/send-or-keep"), keepOnPhone: jest.fn() }));
jest.mock("@/platform/page/confirm-dialog", () => ({ confirmDialog: jest.fn() }));
jest.mock("@/platform/storage/secure-storage", () => jest.requireActual("@/platform/storage/secure-storage.node"));

/**
 * Four ids that differ in their last digit. The cast is needed because map gives a plain string
 * array, whose length the compiler does not know.
 */
const [NORTH, SOUTH, OLD_ASSIGNMENT, ASSIGNMENT] = ["1", "2", "3", "4"].map((digit) => `0b0e8c1a-3c0d-4f5a-9d1b-1e2f3a4b5c6${digit}`) as [
  string,
  string,
  string,
  string,
];
/**
 * Account, gym and member in the order in which the store takes them. They must match the ids that
 * openForm passes in, or kept() would look under another owner.
 */
const OWNER = ["staff", "gym", "member"] as const;
/**
 * Carries the old assignment on purpose, so that a test can see it replaced by the current one.
 */
const SAVED: CheckInAttempt = { branchId: NORTH, requestKey: "checkin-1", expectedAssignmentId: OLD_ASSIGNMENT };
/**
 * The answer of resolve. The hook takes a visit as its own only if member and branch both match
 * the attempt: one at NORTH counts as recorded, one at SOUTH as a conflict.
 */
const visitAt = (branchId: string) => ({ visit: { id: "visit", memberId: "member", branchId } });
const NO_VISIT = { visit: null };

/**
 * Null stands for any state but a failed one, so a recorded visit and one that waits in the outbox
 * both give null.
 */
const problemOf = (state: CheckInState) => (state.status === "failed" ? state.problem : null);
const kept = () => liveCheckInAttemptStore.read(...OWNER);

async function openForm(props: Partial<LiveCheckInProps> = {}) {
  const onRefreshContext = jest.fn();
  const { result, unmount } = await renderHook(() =>
    useLiveCheckIn({
      accountId: "staff",
      businessId: "gym",
      member: { id: "member", memberNumber: "1", displayName: "Asha", status: "active" },
      branches: [{ id: NORTH, name: "North" }],
      context: { assignmentId: ASSIGNMENT },
      pendingAttempt: null,
      onRefreshContext,
      ...props,
    }),
  );
  // form is the holder and not its value: read form.current again after each act, since an older
  // value keeps the state and callbacks of its own render.
  return { form: result, leave: unmount, onRefreshContext };
}

beforeEach(async () => {
  // Restoring gives a spied store method its own code back; resetting drops the answers and call
  // counts of the mocks. gymApi is a plain function in its factory, so it survives both.
  jest.restoreAllMocks();
  jest.resetAllMocks();
  await liveCheckInAttemptStore.clear(...OWNER);
});

describe("a check-in that the server does not confirm", () =>
  test.each<{ ends: string; error: object; found?: object; queued?: Kept; outcome: string | null; isKept: boolean }>([
    { ends: "is kept for after the next sign-in", error: { status: 401 }, outcome: "unauthorized", isKept: true },
    { ends: "is kept when the role may not record", error: { status: 403 }, outcome: "forbidden", isKept: true },
    { ends: "is kept when the server has too much to do", error: { status: 429 }, outcome: "rate-limited", isKept: true },
    { ends: "is forgotten when it was refused for good", error: { status: 400 }, outcome: "bad-request", isKept: false },
    { ends: "is forgotten when there is no such member", error: { status: 404 }, outcome: "not-found", isKept: false },
    { ends: "is never sent anew when its key has another visit", error: { status: 409 }, found: visitAt(SOUTH), outcome: "conflict", isKept: true },
    { ends: "is recorded when it had landed all the same", error: { status: 409 }, found: visitAt(NORTH), outcome: null, isKept: false },
    { ends: "waits in the outbox when there was no answer", error: new TypeError("Failed to fetch"), queued: { kind: "queued" }, outcome: null, isKept: false },
    { ends: "is kept when the outbox cannot take it", error: { status: 503 }, queued: { kind: "failed" }, outcome: "unavailable", isKept: true },
    { ends: "is kept when the role may not save it", error: { status: 500 }, queued: { kind: "refused", message: "No" }, outcome: "forbidden", isKept: true },
  ])("$ends", async ({ error, found, queued, outcome, isKept }) => {
    // The lookup answer matters to the 409 rows, where the hook asks what became of the key before
    // it decides.
    mockServer.record.mockRejectedValue(error);
    mockServer.resolve.mockResolvedValue(found);
    if (queued) jest.mocked(keepOnPhone).mockResolvedValue(queued);
    const { form } = await openForm();
    await act(async () => form.current.record());
    const { state } = form.current;
    // isKept is expected twice, because the store and the state must agree. For a 409 whose visit
    // is found at NORTH the result is [null, false, false]: finish clears the attempt and shows
    // the visit as recorded.
    expect([problemOf(state), (await kept()) !== null, state.saved !== null]).toEqual([outcome, isKept, isKept]);
    // Whatever is kept is settled before anything new goes out.
    await act(async () => form.current.record());
    // One call over both presses, also in the rows where nothing was kept.
    expect(mockServer.record).toHaveBeenCalledTimes(1);
  }));

test("nothing goes out that this phone could not note down first", async () => {
  // The attempt is written before anything is sent, so a failing write ends record early. Nothing
  // is noted in the state either, which leaves the form free to try again.
  jest.spyOn(liveCheckInAttemptStore, "write").mockRejectedValueOnce(new Error("locked"));
  const { form } = await openForm();
  await act(async () => form.current.record());
  expect(mockServer.record).not.toHaveBeenCalled();
  expect([problemOf(form.current.state), form.current.mayRecord]).toEqual(["unavailable", true]);
});

test.each([
  { refusal: "a refusal", status: 404, told: /^Asha: .*no visit was recorded/ },
  { refusal: "this phone's after the answer got lost, as of an unclear save", status: 503, told: /^Asha: May have been saved — check/ },
  { refusal: "one for want of a session", status: 401, told: /^Asha: This was not saved, because your session had ended/ },
  { refusal: "one that first had to be looked into", status: 409, told: /^Asha: No visit was recorded/ },
])("whoever leaves the form while it records is told of $refusal", async ({ status, told }) => {
  // Holds the server's answer back, so that the form can be left between the sending and the
  // refusal.
  const answer = Promise.withResolvers<never>();
  jest.mocked(keepOnPhone).mockResolvedValue({ kind: "refused", message: "You may not record visits." });
  mockServer.record.mockReturnValue(answer.promise);
  // Needed for the 409 row: no visit is found and the form is no longer in front, so the hook
  // returns a message instead of asking for the form to be read anew.
  mockServer.resolve.mockResolvedValue(NO_VISIT);
  const { form, leave } = await openForm();
  await act(async () => form.current.record());
  await leave();
  await act(async () => answer.reject({ status }));
  // The name in front of each message is the member's display name, which the hook hands to
  // useSave.
  expect(confirmDialog).toHaveBeenCalledWith(expect.objectContaining({ message: expect.stringMatching(told) }));
});

test("after a change of the staff assignment the form is read anew, and the same key goes out under the new one", async () => {
  mockServer.record.mockRejectedValueOnce({ status: 409 }).mockResolvedValueOnce(visitAt(NORTH).visit);
  mockServer.resolve.mockResolvedValue(NO_VISIT);
  // The first form sends under the old assignment and is refused with 409. As the lookup finds no
  // visit, it asks for a new form and leaves the attempt stored.
  const first = await openForm({ context: { assignmentId: OLD_ASSIGNMENT } });
  await act(async () => first.form.current.record());
  expect(first.onRefreshContext).toHaveBeenCalledTimes(1);

  // Plays the part of the reopened form. It looks the key up again, finds nothing, and stores the
  // attempt under the current assignment before it may be sent.
  const { form } = await openForm({ pendingAttempt: await kept() });
  expect(problemOf(form.current.state)).toBe("resolved-empty");
  await act(async () => form.current.record());
  // Takes the first argument of each of the two calls. Comparing them whole shows that the request
  // key stayed the same and the assignment alone changed.
  const [[sent], [sentAgain]] = mockServer.record.mock.calls;
  expect(sentAgain).toEqual({ ...sent, expectedAssignmentId: ASSIGNMENT });
  expect([form.current.state.status, await kept()]).toEqual(["recorded", null]);
});

test("an attempt whose visit has been invalidated is over, and the form begins anew", async () => {
  await liveCheckInAttemptStore.write(...OWNER, SAVED);
  mockServer.resolve.mockResolvedValue({ visit: { ...visitAt(NORTH).visit, invalid: true } });
  const { form, onRefreshContext } = await openForm({ pendingAttempt: SAVED });
  // The state stays at "resolving" because the hook leaves the rest to onRefreshContext, which is
  // an empty mock here and opens no new form.
  expect([form.current.state.status, await kept()]).toEqual(["resolving", null]);
  expect(onRefreshContext).toHaveBeenCalledTimes(1);
});

describe("an attempt left open by an earlier visit to the screen", () =>
  test.each<{ ends: string; props?: Partial<LiveCheckInProps>; detail: RegExp; isKept: boolean }>([
    {
      ends: "is given up for an archived member",
      props: { member: { id: "member", memberNumber: "1", displayName: "Asha", status: "archived" } },
      detail: /this member is archived/,
      isKept: false,
    },
    { ends: "is given up when its branch is gone", props: { branches: [{ id: SOUTH, name: "South" }] }, detail: /no longer available/, isKept: false },
    { ends: "may go out again otherwise", detail: /retry the same attempt and key/, isKept: true },
  ])("$ends", async ({ props, detail, isKept }) => {
    // The prop alone puts nothing in the store. Without this write, finding it empty afterwards
    // would not show that the attempt was cleared.
    await liveCheckInAttemptStore.write(...OWNER, SAVED);
    mockServer.resolve.mockResolvedValue(NO_VISIT);
    const { form } = await openForm({ ...props, pendingAttempt: SAVED });
    expect(mockServer.resolve).toHaveBeenCalledWith({ memberId: "member", requestKey: SAVED.requestKey });
    expect(form.current.state).toMatchObject({ message: expect.stringMatching(detail) });
    // An attempt that may go out again is stored with its branch and key unchanged, but under the
    // assignment of the form now open.
    expect(await kept()).toEqual(isKept ? { ...SAVED, expectedAssignmentId: ASSIGNMENT } : null);
  }));
