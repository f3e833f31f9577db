/*
 * Runs both notice panels against a fake API and checks paging, failure, retry and access. Two
 * shared variables steer the visits: cursors collects what each read asked for, and failure, once
 * set, makes every read throw until it is cleared.
 */
import { fireEvent, screen } from "@testing-library/react-native";
import { renderRouter } from "expo-router/testing-library";
import type { ApiClient } from "@/api/staff-api";
import { setGymTimeZone } from "@/ui/text/gym-time-zone";
import { OtherBranchVisits } from "./other-branch-visits";
import { PassNotices } from "./pass-notices";

// The network always reports itself as connected, so the failures seen here come from the fake API
// alone.
jest.mock("@/platform/network/network-state", () => ({
  readNetworkState: async () => ({ connected: true, internetReachable: true }),
  subscribeNetworkState: () => () => {},
}));

/**
 * The name doubles as the id, so two visits in one list need different names. Asha is both invalid
 * and corrected, which shows that the invalid label wins.
 */
const visit = (name: string) => ({
  visitId: name,
  memberName: name,
  memberNumber: "0001",
  visitedBranchName: "Fort Kochi",
  arrivedAt: "2031-03-10T06:30:00Z",
  invalid: name === "Asha",
  corrected: true,
});

let cursors: unknown[] = [];
let failure: unknown = null;
const homeBranchNotices = async ({ cursor }: { cursor?: string }) => {
  // Noted before the throw, so a failed read leaves its cursor in the list as well.
  cursors.push(cursor);
  if (failure) throw failure;
  return cursor ? { notices: [visit("Binu")], nextCursor: null } : { notices: [visit("Asha")], nextCursor: "after Asha" };
};
const notices = jest.fn(async () => ({
  notices: [{ id: "1", memberDisplayName: "Asha", memberNumber: "0001", action: "replace", actorDisplayName: null, createdAt: "2031-03-10T06:30:00Z" }],
  nextCursor: null,
}));
const api = { attendanceVisits: { homeBranchNotices }, memberPasses: { notices } } as unknown as ApiClient;

const openVisits = () => renderRouter({ index: () => <OtherBranchVisits api={api} branchId="branch" branchName="Marine Drive" /> });
const press = (name: string) => fireEvent.press(screen.getByRole("button", { name }));

// This zone is five and a half hours ahead of UTC, so 06:30Z is expected on screen as 12:00 pm.
beforeAll(() => setGymTimeZone("Asia/Kolkata"));
beforeEach(() => {
  [cursors, failure] = [[], null];
});

test("a further page that fails takes the list's place, and the next try begins at the first page", async () => {
  await openVisits();
  expect(await screen.findByText("Asha (0001) visited Fort Kochi")).toBeTruthy();
  expect(screen.getByText("10 Mar 2031, 12:00 pm · Invalidated")).toBeTruthy();
  failure = { status: 503 };
  await press("Load more");
  expect(await screen.findByText("Other-branch visits could not be loaded.")).toBeTruthy();
  expect(screen.queryByText(/^Asha/)).toBeNull();
  failure = null;
  await press("Try again");
  await screen.findByText(/^Asha/);
  await press("Load more");
  expect(await screen.findByText(/^Binu/)).toBeTruthy();
  expect(screen.queryByRole("button", { name: "Load more" })).toBeNull();
  // Four reads: the first page, the further page that failed, a fresh start without a cursor, and
  // the further page again. Resuming at the failed page would have made the third entry "after
  // Asha".
  expect(cursors).toEqual([undefined, "after Asha", undefined, "after Asha"]);
});

test("without the right to it there is no panel, and pass notices are not even asked for", async () => {
  failure = { status: 403 };
  await openVisits();
  expect(screen.queryByText("Other-branch visits")).toBeNull();
  const rolePanel = (staff: { role: string }) => renderRouter({ index: () => <PassNotices api={api} {...staff} /> });
  await rolePanel({ role: "reception" });
  // Zero calls proves that the role is tested before anything is read, not just that the panel is
  // hidden.
  expect([notices.mock.calls.length, screen.queryByText("Pass notices")]).toEqual([0, null]);
  await rolePanel({ role: "admin" });
  expect(await screen.findByText("Asha (0001) · Replaced")).toBeTruthy();
  expect(screen.getByText("Staff (unresolvable) · 10 Mar 2031, 12:00 pm")).toBeTruthy();
});
