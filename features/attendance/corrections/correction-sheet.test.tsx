/*
 * Renders the correction sheet against a small hand-made API and checks what is sent, and what
 * staff see, after an unclear answer, a refusal, a changed assignment and a slow answer. The API
 * notes each request in saved before it answers, takes refusals from a queue and can delay a
 * success. Every test opens a visit id of its own, because an unfinished attempt is remembered per
 * visit, beyond the life of the sheet.
 */
import { act, fireEvent, render, screen, waitFor } from "@testing-library/react-native";
import type { ApiClient } from "@/api/staff-api";
import { announce } from "@/platform/page/announce";
import type { CorrectionInput } from "./correction-rules";
import { CorrectionSheet } from "./correction-sheet";

jest.mock("@/platform/page/announce", () => ({ announce: jest.fn() }));

const arrivedAt = "2031-03-10T04:00:00.000Z";
const previewed = {
  effective: { invalid: true, arrivedAt, checkedOutAt: null, durationSeconds: null },
  effect: { visitCountDelta: -1, durationSecondsDelta: null },
};

let saved: CorrectionInput[] = [];
let refusals: unknown[] = [];
let answersAfterMs = 0;
const onClose = jest.fn();
const attendanceVisits = {
  previewCorrection: async () => previewed,
  correct: async (request: CorrectionInput) => {
    saved.push(request);
    // An empty queue gives undefined and the save succeeds, so a single entry refuses the first
    // save alone. A refusal is thrown at once, without the delay below, and its request is already
    // in saved.
    const refusal = refusals.shift();
    if (refusal) throw refusal;
    if (answersAfterMs) await new Promise((resolve) => setTimeout(resolve, answersAfterMs));
  },
};

const sheet = (id: string, assignmentId = "assignment") => (
  <CorrectionSheet
    api={{ attendanceVisits } as unknown as ApiClient}
    accountId="account"
    businessId="gym"
    assignmentId={assignmentId}
    canCorrectArrival={false}
    timezone="Asia/Kolkata"
    visit={{ id, memberId: "member", memberName: "Asha Nair", branchId: "branch", arrivedAt, checkedOutAt: null }}
    onClose={onClose}
  />
);
const open = (id: string) => render(sheet(id));
const press = (name: string) => fireEvent.press(screen.getByRole("button", { name }));
const reason = () => screen.getByLabelText("Correction reason");

beforeEach(() => {
  // The API reads these variables when it is called, so a test can change them while the sheet is
  // open.
  [saved, refusals, answersAfterMs] = [[], [], 0];
  onClose.mockReset();
  // Nothing is laid out here, so nothing can be scrolled into view.
  jest.spyOn(globalThis, "requestAnimationFrame").mockReturnValue(0);
});

test("a save whose outcome is unclear is repeated unchanged, also after the sheet was closed", async () => {
  refusals = [{ status: 503 }];
  await open("visit-1");
  expect(screen.queryByRole("radio", { name: "Correct arrival time" })).toBeNull();
  await fireEvent.press(screen.getByRole("radio", { name: "Set check-out" }));
  await fireEvent.changeText(screen.getByPlaceholderText("09:30"), "10:15");
  await fireEvent.changeText(reason(), "Forgot to check out");
  await press("Preview correction");
  await press("Save correction");
  expect(onClose).not.toHaveBeenCalled();
  await screen.unmount();

  await open("visit-1");
  // 10:15 in Kolkata is 04:45 UTC. The reopened fields are filled from the held request, turned
  // back into gym time, and stay locked so that a retry can't differ from what may already be
  // saved.
  expect([reason().props.value, reason().props.editable]).toEqual(["Forgot to check out", false]);
  expect(screen.getByPlaceholderText("09:30").props.value).toBe("10:15");
  await press("Retry save");
  expect(onClose).toHaveBeenCalledTimes(1);
  expect(saved[1]).toEqual(saved[0]);
});

test("a refused save gives the fields back as they were, and the next one has a key of its own", async () => {
  refusals = [{ status: 409 }];
  await open("visit-2");
  await fireEvent.changeText(reason(), "Wrong person");
  await press("Preview correction");
  expect(screen.getByText("-1 arrival for the day.")).toBeTruthy();
  await waitFor(() => expect(announce).toHaveBeenCalledWith(expect.stringContaining("-1 arrival for the day.")), { timeout: 10_000 });
  await press("Change this correction");
  await press("Preview correction");
  await press("Save correction");
  expect(screen.getByText(/^This visit changed since it was loaded/)).toBeTruthy();
  expect([reason().props.value, reason().props.editable]).toEqual(["Wrong person", true]);
  // The refusal dropped the key, so this preview makes a new one. The change and second preview
  // before the first save had kept theirs.
  await press("Preview correction");
  await press("Save correction");
  expect(saved[1]!.requestKey).not.toBe(saved[0]!.requestKey);
});

test("a correction goes out under the staff assignment with which it was begun", async () => {
  const { rerender } = await open("visit-3");
  await fireEvent.changeText(reason(), "Wrong person");
  // React updates the same mounted sheet here, so the assignment it began with has to survive a
  // new prop.
  await rerender(sheet("visit-3", "another assignment"));
  await press("Preview correction");
  await press("Save correction");
  expect(saved).toMatchObject([{ expectedAssignmentId: "assignment" }]);
});

test("the answer to a correction is waited for over a slow network", async () => {
  jest.useFakeTimers();
  await open("visit-4");
  await fireEvent.changeText(reason(), "Wrong person");
  await press("Preview correction");
  answersAfterMs = 20_000;
  await press("Save correction");
  // The answer takes 20 seconds of fake time, so the sheet closes only if its own time limit for a
  // save is longer than that.
  await act(() => jest.advanceTimersByTimeAsync(answersAfterMs));
  expect(onClose).toHaveBeenCalledTimes(1);
  jest.useRealTimers();
});
