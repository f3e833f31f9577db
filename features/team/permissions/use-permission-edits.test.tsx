/*
 * Checks the edits hook on its own, without a screen: that quick ticks add up, and that the
 * outcome of a run still reaches somebody who has left the page. The save hook is the real one,
 * created in the same render, while the API and the confirm dialog are mocked.
 */
import { act, renderHook } from "@testing-library/react-native";
import { useSave } from "@/data/saves/use-save";
import { assignmentOf, BRANCHES } from "@/features/team/model/assignment.fixture";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { usePermissionEdits } from "./use-permission-edits";

/**
 * Only the grant exists here, as the first change in the second test ends the run before the
 * switch would be sent.
 */
const mockApi = { staffCapabilities: { grant: jest.fn() } };
jest.mock("@/api/gym-api", () => ({ gymApi: () => mockApi }));
jest.mock("@/platform/page/confirm-dialog", () => ({ confirmDialog: jest.fn(async () => true) }));

const PROPS = {
  businessId: "gym",
  assignment: assignmentOf({ role: "admin" }),
  branches: BRANCHES,
  switches: { measurement: false, announcement: false },
  onResults: () => {},
};

test("of several ticks that a busy phone hands over together, none is lost", async () => {
  const { result } = await renderHook(() => usePermissionEdits({ ...PROPS, saving: useSave({ title: "Permissions" }) }));
  // Taken from the first render and used for all four presses, so each call has the same old
  // closure. The count reaches 4 only if every update builds on the state before it.
  const { toggle, toggleSwitch } = result.current;
  await act(async () => {
    toggle({ kind: "staff", capability: "attendance.check_in" });
    toggle({ kind: "finance", capability: "finance.claim.read" });
    toggleSwitch("measurement");
    toggleSwitch("announcement");
  });
  expect(result.current.stagedCount).toBe(4);
});

test("whoever has left the page hears which change ended the run, and which were not sent", async () => {
  const { result, unmount } = await renderHook(() => usePermissionEdits({ ...PROPS, saving: useSave({ title: "Permissions" }) }));
  await act(async () => {
    result.current.toggle({ kind: "staff", capability: "attendance.check_in" });
    result.current.toggleSwitch("measurement");
  });
  // Keeps the grant unanswered, so that the page can be left while the run is still under way.
  const end = Promise.withResolvers();
  mockApi.staffCapabilities.grant.mockReturnValue(end.promise);
  await act(async () => result.current.apply());
  await unmount();
  // The refusal arrives after the unmount. With no page left to show it, the message has to come
  // through the dialog.
  await act(async () => end.reject({ status: 403 }));
  // The parts of the message are separated by blank lines: first the tally with the person's name,
  // then the refused change, then what was not sent.
  const told = jest.mocked(confirmDialog).mock.lastCall?.[0].message?.split("\n\n");
  expect(told).toEqual([
    "Divya Menon: 0 applied, 1 refused.",
    "Check members in — All branches — The server refused this grant. Nothing changed for it.",
    "Not sent · Measurements",
  ]);
});
