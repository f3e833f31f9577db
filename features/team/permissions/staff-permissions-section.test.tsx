/*
 * Runs the whole permissions section against a mocked API and checks what the owner is told when
 * the server refuses part of a run. The staff list, grant and revoke are mocks that each test
 * steers; the other reads give fixed answers. Each test starts on a loaded page, goes through
 * tick, review and apply, and then reads the texts and the recorded calls.
 */
import { fireEvent, render, screen, waitFor } from "@testing-library/react-native";
import { noteSave, type SaveBatch } from "@/api/saves";
import { assignmentOf, MAIN } from "@/features/team/model/assignment.fixture";
import { Place } from "@/testing/bar-place";
import { StaffPermissionsSection } from "./staff-permissions-section";

/**
 * Holds one power already, with null for all branches. Ticking that power therefore stages a
 * removal in the first test and counts as already active in the second.
 */
const holder = assignmentOf({ staff: [["attendance.correct", null]] });
const { assignmentId } = holder;
const grant = jest.fn();
const revoke = jest.fn();
const readStaff = jest.fn();
/**
 * The name must begin with "mock": Jest lifts the mock factory below above the other code and
 * refuses outside variables without that prefix.
 */
const mockApiOf = (batch?: SaveBatch) => ({
  teamStaff: { list: () => readStaff() },
  branches: { manage: async () => ({ branches: [{ id: MAIN, name: "Main", status: "active" }] }) },
  financeCapabilities: { list: async () => ({ grants: [] }) },
  measurementPermissions: { list: async () => ({ permissions: [{ assignmentId, canRecord: true }] }) },
  announcements: { permissions: async () => ({ permissions: [] }) },
  staffCapabilities: {
    // The batch is handed on to noteSave, as the last test depends on several grants counting as
    // one save.
    grant: (input: unknown) => noteSave(() => grant(input), batch),
    revoke: (input: unknown) => noteSave(() => revoke(input), batch),
  },
});
jest.mock("@/api/gym-api", () => ({ gymApi: (_gym: string, batch?: SaveBatch) => mockApiOf(batch) }));
jest.mock("@/platform/network/network-state", () => ({
  readNetworkState: async () => ({ connected: true, internetReachable: true }),
  subscribeNetworkState: () => () => {},
}));
jest.mock("expo-router", () => ({ useRouter: () => ({}), useNavigation: () => ({}) }));

const press = (name: string) => fireEvent.press(screen.getByRole("button", { name }));
const tick = (name: string) => fireEvent.press(screen.getByRole("checkbox", { name }));
/** Where another button was pressed just before, a press counts only after a moment. */
async function apply(name: string) {
  // Adds up both mocks, because a run may begin with a revoke as well as with a grant.
  const sent = () => grant.mock.calls.length + revoke.mock.calls.length;
  const before = sent();
  // Presses again until a call is recorded. Waiting for the count to rise above its earlier value
  // also works for a second run in the same test.
  await waitFor(async () => {
    await press(name);
    expect(sent()).toBeGreaterThan(before);
  });
}

beforeEach(async () => {
  // Clearing forgets the recorded calls but keeps the implementations. The staff list must get its
  // good answer again, or the 403 set by the first test would carry over into the next one.
  jest.clearAllMocks();
  readStaff.mockResolvedValue({ assignments: [holder] });
  await render(
    <Place>
      <StaffPermissionsSection assignmentId={assignmentId} businessId="gym" />
    </Place>,
  );
  // The button appears only after the reads have answered, so no test starts on the loading state.
  await screen.findByText("Edit permissions");
});

test("what became of a run stays in view when the page may not be read any more after it", async () => {
  await press("Edit permissions");
  // This one is held, so the tick stages a revoke. The next two are new and stage grants, which
  // makes three changes.
  await tick("Correct an attendance record — All branches");
  await tick("Check members in — All branches");
  await tick("Check members out — All branches");
  await press("Review changes");
  revoke.mockResolvedValue({});
  grant.mockRejectedValue({ status: 403 });
  readStaff.mockRejectedValue({ status: 403 });
  // Kept from before the run, since the label changes while the run is busy and a search by the
  // old name would then fail.
  const button = screen.getByRole("button", { name: "Apply 3 changes" });
  await apply("Apply 3 changes");
  // A second press on the same button must send nothing more; the exact call lists at the end of
  // the test would show a repeat.
  await fireEvent.press(button);
  // The revoke succeeds, the first grant gets a 403 and ends the run, and the second grant is not
  // sent: 1 applied, 1 refused and one line for the rest.
  expect(await screen.findByText("1 applied, 1 refused.")).toBeTruthy();
  expect(screen.getByText("Check members in — All branches — The server refused this grant. Nothing changed for it.")).toBeTruthy();
  expect(screen.getByText("Not sent · Check members out — All branches")).toBeTruthy();
  // The read after the run fails too and the gate replaces the page, yet the result must still be
  // there.
  expect(await screen.findByText("You don't have access")).toBeTruthy();
  expect(screen.getByText("1 applied, 1 refused.")).toBeTruthy();
  expect([revoke.mock.calls, grant.mock.calls]).toEqual([[[{ grantId: "staff-0" }]], [[{ assignmentId, capability: "attendance.check_in", branchId: null }]]]);
});

test("a batch that loses the session says what was not sent, and is one save to the page", async () => {
  await press("Grant several permissions at once");
  // Three powers are ticked but one is held already, so only two grants are left to apply.
  for (const power of ["Check members in", "Check members out", "Correct an attendance record"]) await tick(power);
  await press("Review grants");
  grant.mockResolvedValueOnce({}).mockRejectedValueOnce({ status: 401 });
  await apply("Apply 2 grants");
  expect(await screen.findByText("1 granted, 1 already active, 1 refused (of 3).")).toBeTruthy();
  // The refused grant was the last one. Nothing remained unsent, so the notice about remaining
  // grants must be absent.
  expect(screen.queryByText(/^The batch stopped after an access problem/)).toBeNull();
  await press("Done");

  await press("Grant several permissions at once");
  for (const power of ["Check members in", "Check members out"]) await tick(power);
  await press("Review grants");
  // Now the first of two grants is refused, which leaves one unsent and brings up the notice.
  grant.mockRejectedValueOnce({ status: 401 });
  await apply("Apply 2 grants");
  expect(await screen.findByText(/^The batch stopped after an access problem; the remaining grants were not sent\./)).toBeTruthy();
  // One read on opening and one for each of the two batches, although the first batch sent two
  // grants.
  await waitFor(() => expect(readStaff).toHaveBeenCalledTimes(3));
});
