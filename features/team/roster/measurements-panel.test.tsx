/*
 * Checks that a failed change of the measurements right tells the owner how much is known: a lost
 * connection leaves the result open, while a refusal means that nothing was saved.
 */
import { fireEvent, render, screen } from "@testing-library/react-native";
import { MeasurementsPanel } from "./measurements-panel";

const mockSet = jest.fn();
jest.mock("@/api/gym-api", () => ({ gymApi: () => ({ measurementPermissions: { set: mockSet } }) }));

// The first error has no status, as no answer came back; the second carries the server's 404.
test.each([
  { outcome: "no answer", error: new TypeError("Network request failed"), told: /^May have been saved/ },
  { outcome: "a refusal", error: { status: 404, code: "NOT_FOUND" }, told: /Nothing was saved/ },
])("after $outcome the owner is told what is known of the right to health data", async ({ error, told }) => {
  mockSet.mockRejectedValueOnce(error);
  await render(<MeasurementsPanel businessId="gym" rows={[{ assignmentId: "a", displayName: "Meera", canRecord: false }]} />);
  await fireEvent.press(screen.getByRole("checkbox", { name: /Meera/ }));
  expect(await screen.findByText(told)).toBeTruthy();
});
