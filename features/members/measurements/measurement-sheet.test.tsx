import { fireEvent, render, screen, waitFor } from "@testing-library/react-native";
import { noteChange, subscribeSaves } from "@/api/saves";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { MeasurementSheet } from "./measurement-sheet";

const mockCreate = jest.fn();
jest.mock("@/api/gym-api", () => ({ gymApi: () => ({ bodyMeasurements: { create: mockCreate } }) }));

jest.mock("@/platform/page/confirm-dialog", () => ({ confirmDialog: jest.fn(async () => true) }));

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
  await save("72.5", { code: "BAD_REQUEST", status: 400 });
  expect(await screen.findByText("Check the values and try again. Nothing was saved.")).toBeTruthy();
  await save("72.5", new Error("no answer"));
  await save("73", new Error("no answer"));
  const [lost, again, afterRefusal, other] = mockCreate.mock.calls.map(([{ requestKey }]) => requestKey);
  expect(again).toBe(lost);
  expect(new Set([lost, afterRefusal, other]).size).toBe(3);
});

test("whoever loses the form to the end of the session, before they can read in it, hears that the measurement may be saved", async () => {
  const { unmount } = await render(<MeasurementSheet businessId="gym" memberId="m" entry={null} onClose={jest.fn()} />);
  // The record behind the form reads again, and finds that nobody is signed in.
  const stop = subscribeSaves(async () => {
    await new Promise((resolve) => setTimeout(resolve, 20));
    await unmount();
  });
  mockCreate.mockImplementationOnce(async () => {
    noteChange();
    throw new Error("no answer");
  });
  await fireEvent.changeText(screen.getByLabelText("Weight (kg, required)"), "72.5");
  await fireEvent.press(screen.getByRole("button", { name: "Save measurement" }));
  const told = { title: "Measurement", message: "May have been saved — check before retrying.\n\nWeight 72.5 kg", confirmLabel: "OK" };
  await waitFor(() => expect(confirmDialog).toHaveBeenCalledWith(told));
  stop();
});
