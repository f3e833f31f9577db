/*
 * Renders the measurements panel against a mocked access call and checks when it asks the server,
 * what it shows for each answer, and what an open form outlives. The tests build the panel through
 * one helper whose defaults are an active member, online, with no readable record and no access
 * known yet. Each test overrides only the facts it is about.
 */
import { fireEvent, render, screen } from "@testing-library/react-native";
import { MemberMeasurementsSection } from "./member-measurements-section";

const mockAccess = jest.fn();
jest.mock("@/api/gym-api", () => ({ gymApi: () => ({ measurementPermissions: { access: mockAccess } }) }));
jest.mock("@/platform/network/network-state", () => ({ subscribeNetworkState: () => () => {} }));

const panel = (facts: object) => <MemberMeasurementsSection businessId="gym" memberId="m" memberStatus="active" online measurements={null} {...facts} />;

// A reset also drops queued one-time answers, so none left over can reach the next test, and the
// call checks count from zero.
beforeEach(() => mockAccess.mockReset());

test("health data is neither shown nor asked for without a network", async () => {
  await render(panel({ online: false, access: { kind: "allowed" } }));
  expect(screen.getByText(/^Measurements need a connection/)).toBeTruthy();
  expect(mockAccess).not.toHaveBeenCalled();
});

test("a check that got no answer is made again on demand, and a refusal takes the panel away", async () => {
  // The answers are used up in this order: the first render, the press on "Try again", and the
  // change of gym.
  mockAccess
    .mockRejectedValueOnce({ status: 500, code: "INTERNAL_SERVER_ERROR" })
    .mockResolvedValueOnce({ canRecord: true })
    .mockRejectedValueOnce({ status: 403 });
  const { rerender } = await render(panel({}));
  // Nobody may take a measurement that was just saved for a lost one.
  expect(await screen.findByText("The measurements could not be loaded. Try again.")).toBeTruthy();
  await fireEvent.press(screen.getByRole("button", { name: "Try again" }));
  expect(await screen.findByText("No measurements recorded yet.")).toBeTruthy();
  // Another gym makes the known answer worthless, so the panel asks again and gets the 403.
  await rerender(panel({ businessId: "other" }));
  // The search gives up only if the title is missing throughout the half second; an empty panel
  // with its title would fail here.
  await expect(screen.findByText("Measurements", {}, { timeout: 500 })).rejects.toThrow();
});

test("an answer that is known already holds while the record comes from the phone for a moment", async () => {
  const { rerender } = await render(panel({ access: { kind: "allowed" } }));
  await fireEvent.press(screen.getByRole("button", { name: "Record measurement" }));
  await fireEvent.changeText(screen.getByLabelText("Weight (kg, required)"), "72");
  await rerender(panel({ access: null }));
  expect(screen.getByLabelText("Weight (kg, required)").props.value).toBe("72");
  expect(mockAccess).not.toHaveBeenCalled();

  // An end of the network or of the right shows once the form is closed.
  for (const end of [{ online: false }, { access: { kind: "explained" } }]) {
    // The sheet is still open, so both changes are held back. The last one is in force when Cancel
    // ends the hold, which is why the text on health data shows and not the one on the connection.
    await rerender(panel(end));
    expect(screen.getByLabelText("Weight (kg, required)").props.value).toBe("72");
  }
  await fireEvent.press(screen.getByRole("button", { name: "Cancel" }));
  expect(screen.getByText(/^Measurements are personal health data/)).toBeTruthy();
});
