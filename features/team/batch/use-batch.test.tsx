/*
 * Grants three permissions through the hook, unmounts it while the second request is pending, then
 * rejects that request with a 403. The first item counts as granted, the second as refused and the
 * third as not sent, and a dialog reports this although the hook's own screen is gone.
 */
import { act, renderHook } from "@testing-library/react-native";
import { assignmentOf, BRANCHES } from "@/features/team/model/assignment.fixture";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { useBatchGrant } from "./use-batch";

const mockGrant = jest.fn();
jest.mock("@/api/gym-api", () => ({ gymApi: () => ({ staffCapabilities: { grant: mockGrant } }) }));
jest.mock("@/platform/page/confirm-dialog", () => ({ confirmDialog: jest.fn(async () => true) }));

test("whoever has left a batch hears what was refused, and what was not sent any more", async () => {
  const host = { businessId: "gym", branches: BRANCHES, assignment: assignmentOf(), busy: false, onBusyChange: () => {} };
  const { result, unmount } = await renderHook(() => useBatchGrant(host));
  // Held open so that the unmount falls between the second request and its answer.
  const end = Promise.withResolvers();
  mockGrant.mockResolvedValueOnce({}).mockReturnValueOnce(end.promise);
  const items = (["attendance.check_in", "attendance.check_out", "attendance.correct"] as const).map((capability) => ({ capability, branchId: null }));
  await act(async () => result.current.grant({ items, alreadyHeld: [] }));
  await unmount();
  await act(async () => end.reject({ status: 403 }));
  // The hook waits for a zero-delay timer before it reports, so the test lets one pass too.
  await act(async () => new Promise((resolve) => setTimeout(resolve, 0)));
  // The total is 2 although three items were asked for: the unsent one has no result line and is
  // listed below the summary.
  expect(confirmDialog).toHaveBeenCalledWith({
    title: "Grant several permissions",
    message: "Divya Menon: 1 granted, 1 refused (of 2).\n\nCheck members out — All branches\nNot sent · Correct an attendance record — All branches",
    confirmLabel: "OK",
  });
});
