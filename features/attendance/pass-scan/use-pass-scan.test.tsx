/*
 * Drives the scan hook against a fake API that notes each intent, then throws the next queued
 * refusal or answers after a set delay. The tests read the tokens that were sent to tell a
 * repeated reading from a new arrival. Time is faked, so seconds before the camera pass at once.
 */
import { act, renderHook } from "@testing-library/react-native";
import type { ApiClient } from "@/api/staff-api";
import type { PassScanIntent } from "./pass-scan-rules";
import { usePassScan } from "./use-pass-scan";

/**
 * Both tokens have to pass the shape check of the hook, or nothing would be sent at all.
 */
const TOKEN = `tvkp1_${"a".repeat(43)}`;
const OTHER = `tvkp1_${"b".repeat(43)}`;
const BRANCHES = [
  { id: "open", name: "Marine Drive", status: "active" },
  { id: "closed", name: "Old Market Road", status: "deactivated" },
];

/**
 * The fake API reads these three while it answers, so a test may set them before or after open();
 * they are emptied before each test.
 */
let sent: PassScanIntent[] = [];
let refusals: unknown[] = [];
let answersAfterMs = 0;

async function open() {
  const scanPass = async (intent: PassScanIntent) => {
    // Noted before the refusal is thrown, so failed attempts count among the tokens as well.
    sent.push(intent);
    const refusal = refusals.shift();
    if (refusal) throw refusal;
    if (answersAfterMs) await new Promise((resolve) => setTimeout(resolve, answersAfterMs));
    return { replayed: false };
  };
  const resolvePass = async () => ({ status: "found" });
  const api = { attendanceVisits: { scanPass, resolvePass } } as unknown as ApiClient;
  const context = { assignmentId: "assignment" };
  const { result } = await renderHook(() =>
    usePassScan({ scope: { accountId: "staff", businessId: "gym" }, api, branches: BRANCHES, branchId: "open", context }),
  );
  const tokens = () => sent.map(({ token }) => token);
  // A function, because each render puts a new object into result.current; one kept from earlier
  // would act on old state.
  return { scan: () => result.current, tokens };
}

beforeEach(() => {
  [sent, refusals, answersAfterMs] = [[], [], 0];
  jest.useFakeTimers();
});
afterEach(() => jest.useRealTimers());

test("a pass before the camera is recorded once, also when the next scan begins while it is still there", async () => {
  const { scan, tokens } = await open();
  await act(async () => {
    // The three readings come without a render between them, so the lock in state is still open
    // for the second and third; only the latch holds them back.
    for (let reading = 0; reading < 3; reading += 1) scan().readCode(TOKEN);
  });
  await act(async () => scan().scanAgain());
  // Eight seconds are more than the five after which a pass counts as gone, but each reading comes
  // one second after the last and renews the time.
  for (let second = 0; second < 8; second += 1) {
    jest.advanceTimersByTime(1000);
    await act(async () => scan().readCode(TOKEN));
  }
  expect(tokens()).toEqual([TOKEN]);
  await act(async () => scan().readCode(OTHER));
  expect(tokens()).toEqual([TOKEN, OTHER]);
  await act(async () => scan().scanAgain());
  // The phone's clock is set back meanwhile.
  jest.setSystemTime(Date.now() - 3_600_000);
  // Six seconds without a reading make the pass new again. Measured by the wall clock, the
  // difference would be 6,000 less 3,600,000 ms, a negative number, and the third visit would be
  // missed.
  jest.advanceTimersByTime(6000);
  await act(async () => scan().readCode(OTHER));
  expect(tokens()).toEqual([TOKEN, OTHER, OTHER]);
});

test("a pass whose lost answer was looked up counts as recorded while it stays before the camera", async () => {
  refusals = [new Error("The server did not answer")];
  const { scan, tokens } = await open();
  await act(async () => scan().readCode(TOKEN));
  // The lookup answers "found", which has to note the token just as a direct answer does.
  await act(async () => scan().checkSaved());
  await act(async () => scan().scanAgain());
  await act(async () => scan().readCode(TOKEN));
  expect(tokens()).toEqual([TOKEN]);
});

test("an answer over a slow network is waited for: a new scan would record a second visit", async () => {
  // This has to stay below the limit that withTimeout sets, or the request would end up frozen
  // instead of answered.
  answersAfterMs = 20_000;
  const { scan } = await open();
  await act(async () => scan().readCode(TOKEN));
  await act(() => jest.advanceTimersByTimeAsync(answersAfterMs));
  expect(scan()).toMatchObject({ result: { replayed: false }, isFrozen: false, message: "" });
});

test("a code that is no pass, or a closed branch, locks the camera until it is released, and sends nothing", async () => {
  const { scan, tokens } = await open();
  await act(async () => scan().readCode("https://gym.example"));
  // A good pass changes nothing here: the latch set by the bad code still holds, and so does its
  // message.
  await act(async () => scan().readCode(TOKEN));
  expect([scan().message, scan().isLocked]).toEqual([expect.stringMatching(/^Pass not recognized/), true]);
  // Choosing a branch releases the camera, so this reading gets as far as the branch check.
  await act(async () => scan().chooseBranch("closed"));
  await act(async () => scan().readCode(TOKEN));
  expect([scan().message, tokens()]).toEqual(["Choose a live branch of this gym before scanning.", []]);
});

test("a failed scan is repeated as it was, also by the camera after its branch was tapped", async () => {
  // One refusal only: the first attempt fails and the second goes through.
  refusals = [{ status: 503 }];
  const { scan } = await open();
  await act(async () => scan().readCode(TOKEN));
  expect(scan().isFrozen).toBe(true);
  // Tapping the branch that is already chosen releases the camera but keeps the frozen request.
  await act(async () => scan().chooseBranch("open"));
  await act(async () => scan().readCode(TOKEN));
  // The whole intent has to match, not just its token.
  expect(sent[1]).toEqual(sent[0]);
  expect(scan().isFrozen).toBe(false);
});
