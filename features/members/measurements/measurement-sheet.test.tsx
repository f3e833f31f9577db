/*
 * Runs the measurement sheet against a mocked api and checks three things around a save: which
 * request key goes out, where a corrected entry lands in the record, and what staff hear if the
 * form is gone before they can read the outcome.
 */
import { fireEvent, render, screen, waitFor } from "@testing-library/react-native";
import { noteChange, subscribeSaves } from "@/api/saves";
import type { MemberMeasurement, MemberRecord } from "@/features/members/record/member-record";
import { OpenRecord } from "@/features/members/record/open-record";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { MeasurementSheet } from "./measurement-sheet";

const mockCreate = jest.fn();
const mockCorrect = jest.fn();
jest.mock("@/api/gym-api", () => ({ gymApi: () => ({ bodyMeasurements: { create: mockCreate, correct: mockCorrect } }) }));

jest.mock("@/platform/page/confirm-dialog", () => ({ confirmDialog: jest.fn(async () => true) }));

/**
 * Stands in the open form. The dialog of the last test has only its first sentence, as no form is
 * left to retry in.
 */
const UNCLEAR = "May have been saved — check before retrying. Retry sends the same request.";

test("a measurement whose answer was lost goes out again under its own key, another one under a new key", async () => {
  await render(<MeasurementSheet businessId="gym" memberId="m" entry={null} onClose={jest.fn()} />);
  const save = async (weight: string, failure: unknown) => {
    mockCreate.mockRejectedValueOnce(failure);
    await fireEvent.changeText(screen.getByLabelText("Weight (kg, required)"), weight);
    await fireEvent.press(screen.getByRole("button", { name: "Save measurement" }));
  };
  await save("72.5", new Error("no answer"));
  expect(await screen.findByText(UNCLEAR)).toBeTruthy();
  // This request still carries the first key, because its refusal comes only afterwards. The
  // refusal is a clear answer, so the key is spent from then on.
  await save("72.5", { code: "BAD_REQUEST", status: 400 });
  expect(await screen.findByText("Check the values and try again. Nothing was saved.")).toBeTruthy();
  await save("72.5", new Error("no answer"));
  await save("73", new Error("no answer"));
  // In order: no answer, refused, no answer, no answer. The third has a new key although the
  // weight is 72.5 again, since the refusal settled the earlier request; the fourth has one
  // because the weight is now 73.
  const [lost, again, afterRefusal, other] = mockCreate.mock.calls.map(([{ requestKey }]) => requestKey);
  expect(again).toBe(lost);
  expect(new Set([lost, afterRefusal, other]).size).toBe(3);
});

test("a measurement whose date is corrected has its new place at once: the changes are counted from there", async () => {
  const none = { waistCm: null, chestCm: null, armCm: null, bodyFatPct: null, note: null };
  // The id keeps the original day, so an entry can still be recognised after its date has changed.
  const entry = (day: number) => ({ ...none, id: `of day ${day}`, measuredOn: `2031-03-0${day}`, firstRecordedAt: `2031-03-0${day}T10:00:00Z`, weightKg: 72 });
  const measurements = [entry(3), entry(2), entry(1)] as MemberMeasurement[];
  const amend = jest.fn<void, [(record: MemberRecord) => MemberRecord]>();
  // Only the measured day moves, to 1 March; the entry still counts as recorded on 3 March.
  mockCorrect.mockResolvedValueOnce({ measurement: { ...entry(3), measuredOn: "2031-03-01" } });
  await render(
    <OpenRecord value={{ memberName: "Asha", amend }}>
      <MeasurementSheet businessId="gym" memberId="m" entry={measurements[0]!} onClose={jest.fn()} />
    </OpenRecord>,
  );
  await fireEvent.press(screen.getByRole("button", { name: /^Save/ }));
  // `amend` is given a function from the old record to the new one, so the test applies it to a
  // record itself. The entry of 2 March is now the newest. Of the two on 1 March, the one recorded
  // on the 3rd precedes the one recorded on the 1st.
  const changed = amend.mock.calls[0]![0]({ measurements } as unknown as MemberRecord);
  // Of one day, what was recorded last comes first, as the server has it.
  expect(changed.measurements?.map(({ id }) => id)).toEqual(["of day 2", "of day 3", "of day 1"]);
});

test("whoever loses the form to the end of the session, before they can read in it, hears that the measurement may be saved", async () => {
  const { unmount } = await render(<MeasurementSheet businessId="gym" memberId="m" entry={null} onClose={jest.fn()} />);
  // The record behind the form reads again, and finds that nobody is signed in.
  const stop = subscribeSaves(async () => {
    // The request has failed by the time the form is taken away.
    await new Promise((resolve) => setTimeout(resolve, 20));
    await unmount();
  });
  // The change is noted before the error is thrown, so the reading that removes the form starts
  // while the save is still under way.
  mockCreate.mockImplementationOnce(async () => {
    noteChange();
    throw new Error("no answer");
  });
  await fireEvent.changeText(screen.getByLabelText("Weight (kg, required)"), "72.5");
  await fireEvent.press(screen.getByRole("button", { name: "Save measurement" }));
  // The message repeats the weight, because the form in which it stood is gone.
  const told = { title: "Measurement", message: "May have been saved — check before retrying.\n\nWeight 72.5 kg", confirmLabel: "OK" };
  await waitFor(() => expect(confirmDialog).toHaveBeenCalledWith(told));
  // The subscription is not part of the rendered tree, so unmounting does not end it.
  stop();
});
