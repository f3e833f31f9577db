/*
 * Drives the period form's hook without a screen, against a mocked server whose preview, create
 * and list are set up by the tests. Each test first submits twice, once to check the dates and
 * once to record them, and then looks at what a lost answer, a moved date, a closed form or a new
 * shift leads to. Recordings of unknown outcome live outside the hook and pass from one rendered
 * form to the next, so each test has a member id of its own.
 */
import { act, renderHook } from "@testing-library/react-native";
import { subscribeSaves } from "@/api/saves";
import { endStaffSession } from "@/api/session-epoch";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { forgetShownPeriod, usePeriodIssue } from "./use-period-issue";

/**
 * Jest lifts the mock calls above this line and lets their factories use outer variables whose
 * names begin with "mock". The object is read only when gymApi() is called, by which time it
 * exists.
 */
const mockServer = { preview: jest.fn(), create: jest.fn(), list: jest.fn() };
jest.mock("@/api/gym-api", () => ({ gymApi: () => ({ membershipPeriods: mockServer }) }));
jest.mock("@/platform/page/confirm-dialog", () => ({ confirmDialog: jest.fn(async () => true) }));

const FIRST = { startDate: "2031-03-01", lastValidDate: "2031-05-31", anchorDay: 1, status: "current", overlap: false, suggested: true };

test("a period whose answer was lost is found again, also by the next form, and not followed by a second one", async () => {
  mockServer.preview.mockResolvedValue(FIRST);
  mockServer.create.mockRejectedValue(new TypeError("Network request failed"));
  const onRecorded = jest.fn();
  const open = () => renderHook(() => usePeriodIssue({ businessId: "gym", memberId: "member", onRecorded }));
  const { result, unmount } = await open();
  // Each press needs its own act: the second submit must come from the render that already holds
  // the preview, or it would check again instead of recording.
  for (const _press of ["check", "record"]) await act(async () => result.current.submit());
  expect(result.current.problem).toMatch(/could not be reached/);

  // The first look for the lost period fails as well. That must not discard the memory of it, or
  // the next check would offer a second period.
  mockServer.list.mockRejectedValueOnce(new TypeError("Network request failed")).mockResolvedValue({ periods: [FIRST] });
  await act(async () => result.current.submit());
  expect([result.current.state.status, onRecorded.mock.calls.length]).toEqual(["failed", 0]);
  await unmount();

  const { result: next } = await open();
  await act(async () => next.current.submit());
  // The second form knows of the recording only through the map kept outside the hook. It finds
  // FIRST in the list, reports it as recorded and leaves create at its one call.
  expect([onRecorded.mock.calls.length, mockServer.create.mock.calls.length]).toEqual([1, 1]);
});

const NEXT = { ...FIRST, startDate: "2031-06-01", lastValidDate: "2031-08-31", status: "scheduled" };

// The unclear recording was sent with the key "quarterly||". An empty change keeps that key and so
// counts as the same recording, while "monthly||" differs and gets a fresh preview with FIRST as
// the earlier period.
test.each([
  { rule: "the same values count as recorded", change: {}, shown: [], recorded: 1, earlier: undefined },
  { rule: "other values bring another period, and the word that this one is there", change: { planKind: "monthly" }, shown: [], recorded: 0, earlier: FIRST },
  { rule: "on a record that shows it, the same values bring another one too", change: {}, shown: [FIRST], recorded: 0, earlier: undefined },
])("once a period of unknown outcome is there, $rule", async ({ change, shown, recorded, earlier }) => {
  // This clears the calls but keeps the implementations, so the confirm dialog goes on answering
  // true.
  jest.clearAllMocks();
  mockServer.preview.mockResolvedValue(FIRST);
  mockServer.create.mockRejectedValue(new TypeError("Network request failed"));
  // The look right after the failed create finds nothing, so the recording stays unclear beyond
  // the unmount.
  mockServer.list.mockResolvedValue({ periods: [] });
  const onRecorded = jest.fn();
  const open = () => renderHook(() => usePeriodIssue({ businessId: "gym", memberId: "landed late", onRecorded }));
  const { result, unmount } = await open();
  for (const _press of ["check", "record"]) await act(async () => result.current.submit());
  await unmount();

  mockServer.preview.mockResolvedValue(NEXT);
  mockServer.list.mockResolvedValue({ periods: [FIRST] });
  // Stands for opening the form on a record with these periods. Only the last row shows FIRST,
  // which drops the memory of it before the check.
  forgetShownPeriod("landed late", shown);
  const { result: next } = await open();
  await act(async () => next.current.change(change));
  await act(async () => next.current.submit());
  expect(onRecorded).toHaveBeenCalledTimes(recorded);
  expect([next.current.preview, next.current.earlier]).toEqual([recorded ? null : NEXT, earlier]);
  // Said once, it is known.
  await act(async () => next.current.change({ planKind: "quarterly", startDate: "" }));
  // The previous check has dropped the unclear recording. Even the original values, with FIRST
  // still in the list, now bring a plain preview and no further onRecorded.
  await act(async () => next.current.submit());
  expect([onRecorded.mock.calls.length, next.current.preview, next.current.earlier]).toEqual([recorded, NEXT, undefined]);
});

test("a period that somebody else records meanwhile is shown, and not followed by one that nobody has agreed to", async () => {
  jest.clearAllMocks();
  const readAgain = jest.fn();
  const stop = subscribeSaves(readAgain);
  // The start is blank, so recording asks for the dates once more. The check gets FIRST and that
  // second question gets NEXT, as if a colleague had taken the dates in between.
  mockServer.preview.mockResolvedValueOnce(FIRST).mockResolvedValue(NEXT);
  mockServer.create.mockResolvedValue({});
  const { result } = await renderHook(() => usePeriodIssue({ businessId: "gym", memberId: "another", onRecorded: jest.fn() }));
  for (const _press of ["check", "record"]) await act(async () => result.current.submit());
  expect([mockServer.create.mock.calls.length, result.current.preview]).toEqual([0, NEXT]);
  expect(result.current.problem).toMatch(/^The dates have changed/);
  expect(readAgain).toHaveBeenCalledTimes(1);
  stop();
  // NEXT has been on show since the last attempt, and the server still answers NEXT, so this
  // confirmation goes through to create.
  await act(async () => result.current.submit());
  expect([mockServer.create.mock.calls.length, result.current.problem]).toEqual([1, ""]);
});

test.each([
  { end: "was refused", reason: { status: 403, code: "FORBIDDEN" }, message: "Your current role cannot record membership periods in this gym." },
  { end: "may be there", reason: new TypeError("Network request failed"), message: "May have been saved — check before retrying." },
])("whoever closes the form while it records hears that the period $end", async ({ reason, message }) => {
  let refuse: (reason: object) => void = () => undefined;
  mockServer.list.mockResolvedValue({ periods: [] });
  mockServer.preview.mockResolvedValue(FIRST);
  // The promise stays open, so the form can be closed while create is under way. Its executor runs
  // at once, which is why refuse is set before it is needed.
  mockServer.create.mockReturnValue(new Promise((_, reject) => (refuse = reject)));
  const { result, unmount } = await renderHook(() => usePeriodIssue({ businessId: "gym", memberId: "late", onRecorded: jest.fn() }));
  for (const _press of ["check", "record"]) await act(async () => result.current.submit());
  await unmount();
  await act(async () => refuse(reason));
  // The dialog was also used to confirm the recording, hence only its last call counts.
  expect(confirmDialog).toHaveBeenLastCalledWith({ title: "Issue membership period", message, confirmLabel: "OK" });
});

test("an unclear period of somebody who has signed out does not pass for the next colleague's", async () => {
  jest.clearAllMocks();
  mockServer.preview.mockResolvedValue(FIRST);
  mockServer.create.mockRejectedValue(new TypeError("Network request failed"));
  mockServer.list.mockResolvedValue({ periods: [] });
  const onRecorded = jest.fn();
  const { result } = await renderHook(() => usePeriodIssue({ businessId: "gym", memberId: "handed over", onRecorded }));
  for (const _press of ["check", "record"]) await act(async () => result.current.submit());
  mockServer.list.mockResolvedValue({ periods: [FIRST] });
  // FIRST is in the list by now, so within the same shift this submit would have called
  // onRecorded. After the shift has ended the entry is passed over and the dates are simply
  // checked: "ready" instead of "idle".
  endStaffSession();
  await act(async () => result.current.submit());
  expect([onRecorded.mock.calls.length, result.current.state.status]).toEqual([0, "ready"]);
});
