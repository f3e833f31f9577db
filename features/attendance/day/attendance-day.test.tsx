/*
 * Runs the attendance section in a test router under fake time and checks which days it reads,
 * which branch it shows and what stays on screen when a read fails. The mocked outbox and gym API
 * answer from variables that a test changes between steps, and asked collects the dates for which
 * the day list was read. Time moves only when a test moves it, so refreshes and the gym's midnight
 * come at known moments.
 */
import "@shopify/flash-list/jestSetup";
import { act, fireEvent, screen } from "@testing-library/react-native";
import { renderRouter } from "expo-router/testing-library";
import { noteChange } from "@/api/saves";
import { holdGymTimeZone } from "@/features/frame/hold-gym-time-zone";
import { Screen } from "@/features/frame/screen";
import { AttendanceSection } from "./attendance-section";

/**
 * Jest lifts jest.mock above the other statements and lets its factories use outer variables only
 * if their names begin with mock. The list is read on each call, so a test can replace it while
 * the screen is up.
 */
let mockSaves: object[] = [];
jest.mock("@/data/outbox/use-outbox", () => ({ useOutboxList: () => ({ items: mockSaves }), useKeptState: () => "waiting" }));
jest.mock("@/data/outbox/outbox-db", () => ({}));
jest.mock("@/platform/network/network-state", () => ({
  readNetworkState: async () => ({ connected: true, internetReachable: true }),
  subscribeNetworkState: () => () => {},
}));
jest.mock("@/platform/device/application-state", () => ({ isInForeground: () => true, subscribeForeground: () => () => {} }));
jest.mock("@/platform/device/qr-camera", () => ({ useCameraPermission: () => [{ granted: false }, () => {}] }));

const STAFF = { accountId: "account", businessId: "gym", role: "reception" };

let asked: string[] = [];
let listFailure: unknown = null;
let mockArrivals: object[] = [];
const mockVisits = {
  context: async () => ({ businessTimezone: "Asia/Kolkata" }),
  dayList: async ({ date }: { date: string }) => {
    // Noted before the failure is thrown, so failed reads count too.
    asked.push(date);
    if (listFailure) throw listFailure;
    return { date, timezone: "Asia/Kolkata", visits: mockArrivals };
  },
};

const OPEN = { id: "branch", name: "Marine Drive", status: "active" };
let mockBranches = [OPEN];

jest.mock("@/api/gym-api", () => ({ gymApi: () => ({ attendanceVisits: mockVisits, branches: { history: async () => mockBranches } }) }));

const open = () =>
  renderRouter({
    index: () => (
      <Screen kind="list" title="Attendance">
        <AttendanceSection {...STAFF} />
      </Screen>
    ),
  });
const press = (name: string) => fireEvent.press(screen.getByRole("button", { name }));
/** The day goes by while nobody looks; a minute later the date has been looked at. */
const nextDay = () => {
  // Setting the clock fires no timers; the minute that follows does.
  jest.setSystemTime(Date.now() + 24 * 3_600_000);
  return wait(60_000);
};
const wait = (ms: number) => act(async () => jest.advanceTimersByTimeAsync(ms));
/** What one interval asks for is drawn before the next. */
const waitTurns = async (turns: number) => {
  for (let turn = 0; turn < turns; turn += 1) await wait(15_000);
};

beforeEach(() => {
  [asked, listFailure, mockBranches, mockArrivals, mockSaves] = [[], null, [OPEN], [], []];
  // Five minutes before midnight in the gym, where it is later than in Greenwich.
  jest.useFakeTimers({ now: new Date("2031-03-10T18:25:00Z") });
});
afterEach(() => jest.useRealTimers());

test("the list follows the gym's midnight, and a day that was stepped to stays", async () => {
  // 18:35 UTC is 00:05 on 11 March in Kolkata.
  jest.setSystemTime(new Date("2031-03-10T18:35:00Z"));
  await open();
  await wait(100);
  // Never 10 March, which it still is in Greenwich; and the week before.
  expect(asked).toEqual(["2031-03-11", "2031-03-04"]);
  await press("Previous day");
  // Today is now a day that was stepped to, so it no longer follows midnight until "Back to today"
  // is pressed.
  await press("Next day");
  expect(screen.getByText("Today")).toBeTruthy();
  await nextDay();
  expect(screen.getByText("11 Mar 2031")).toBeTruthy();
  expect(screen.queryByRole("button", { name: "Pause live updates" })).toBeNull();
  await press("Back to today");
  await nextDay();
  expect(screen.getByText("Today")).toBeTruthy();
  expect(asked).toContain("2031-03-13");
});

test("over midnight the day stays below an open sheet, and follows once that has closed", async () => {
  await open();
  await wait(100);
  // An open sheet holds the followed date where it was, whichever sheet it is.
  await press("Scan pass");
  await nextDay();
  expect(asked).not.toContain("2031-03-11");
  await press("Close");
  await wait(1000);
  expect(asked).toContain("2031-03-11");
});

test("the times are the gym's although its profile can't be read", async () => {
  await holdGymTimeZone(STAFF.accountId, STAFF.businessId);
  await open();
  await wait(100);
  // 18:25 UTC is 23:55 in Kolkata, hence 11:55; in UTC the screen would show 6:25.
  expect(screen.getByText(/last read 11:55/)).toBeTruthy();
});

test("today is read again every fifteen seconds, until a read fails or somebody pauses", async () => {
  await open();
  await wait(100);
  // Counts today alone, without the read for the week before. The first read and two intervals
  // make 3; one failed read makes 4 and stops the interval; the button and one more interval make
  // 6.
  const reads = () => asked.filter((date) => date === "2031-03-10").length;
  await waitTurns(2);
  expect(reads()).toBe(3);
  listFailure = { status: 503 };
  await waitTurns(4);
  expect([reads(), screen.queryByText("The last refresh failed. Showing the last read on this screen.")]).toEqual([4, expect.anything()]);
  listFailure = null;
  await press("Refresh arrivals");
  await waitTurns(1);
  expect(reads()).toBe(6);
  await press("Pause live updates");
  await waitTurns(4);
  expect(reads()).toBe(6);
});

test("a branch that closes is left for an open one, and stays where staff choose it", async () => {
  const second = { id: "second", name: "Fort Kochi", status: "active" };
  mockBranches = [second, OPEN];
  await open();
  await wait(100);
  const closed = () => screen.queryByText(/^This branch is closed\./);
  const shown = (name: string) => screen.queryByRole("radio", { name, checked: true });
  expect(shown("Fort Kochi")).toBeTruthy();
  // Fort Kochi was shown only because it came first, so its closing moves the view to Marine
  // Drive.
  mockBranches = [OPEN, { ...second, status: "deactivated" }];
  await act(async () => noteChange());
  await wait(1000);
  expect([shown("Marine Drive"), closed()]).toEqual([expect.anything(), null]);
  // Marine Drive is still open, so a new branch at the front of the list doesn't replace it.
  mockBranches = [{ id: "new", name: "Aluva", status: "active" }, ...mockBranches];
  await act(async () => noteChange());
  await wait(1000);
  expect(shown("Marine Drive")).toBeTruthy();
  // A choice by staff holds even for a closed branch, which then shows its notice.
  await fireEvent.press(screen.getByRole("radio", { name: "Fort Kochi" }));
  await wait(1000);
  expect(closed()).toBeTruthy();
});

test("whoever was checked out on this phone has left, also once that was sent and the list can't be read yet", async () => {
  const visit = {
    id: "visit",
    memberName: "Asha",
    branchId: "branch",
    arrivedAt: "2031-03-10T17:00:00Z",
    checkedOutAt: null,
    durationSeconds: null,
    admissionBasis: "covered",
  };
  const checkOut = { id: "1", kind: "checkOut", state: "pending", payload: { visitId: "visit" }, occurredAt: "2031-03-10T18:24:00Z" };
  // The list goes on saying that the visit is open, so "Out" can only come from the check-out kept
  // on the phone.
  mockArrivals = [visit];
  await open();
  await wait(100);
  // Replacing mockSaves draws nothing by itself; pressing the switch, whichever way it stands,
  // makes the screen draw again.
  const pause = () => press(screen.queryByRole("button", { name: "Pause live updates" }) ? "Pause live updates" : "Resume live updates");
  const stay = () => screen.getByText(/^(Open ·|Out) /).props.children;
  const seen = [];
  // In turn: no check-out, one that waits, the same one gone from the outbox after sending, and
  // one that needs attention. The third still counts as out; the last puts the visit back to open.
  for (const saves of [[], [checkOut], [], [{ ...checkOut, state: "needsAttention" }]]) {
    mockSaves = saves;
    await pause();
    seen.push(stay());
  }
  expect(seen).toEqual(["Open · no check-out yet", "Out · waits to be sent", expect.stringMatching(/^Out 10/), "Open · no check-out yet"]);
});

test("a refusal takes the day off the screen", async () => {
  await open();
  await wait(100);
  // A 503 leaves the last read on screen, but a 403 removes it at the next interval.
  listFailure = { status: 403 };
  await wait(15_100);
  expect(screen.getByText("You don't have access")).toBeTruthy();
  expect(screen.queryByText("Day summary")).toBeNull();
});
