/*
 * Runs the support panel against a faked REST call, from the list through the sheet to the outcome
 * of a request. It covers late, refused and missing answers, and a list answer of the wrong shape.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { SupportPanel } from "./support-panel";

const mockRest = jest.fn();
// Jest lifts this call above the other statements, so the factory may only use variables whose
// names begin with "mock". The inner function looks mockRest up when it is called, after it has
// been set.
jest.mock("@/api/staff-api", () => ({ staffRest: (...request: unknown[]) => mockRest(...request) }));
jest.mock("@/platform/network/network-state", () => ({
  readNetworkState: async () => ({ connected: true, internetReachable: true }),
  subscribeNetworkState: () => () => {},
}));

const press = (name: string) => fireEvent.press(screen.getByRole("button", { name }));
const answer = (body: unknown, status = 200) => new Response(JSON.stringify(body), { status });

test("a request that is answered after its sheet was closed leaves the next one open", async () => {
  let answerLate = (_answer: Response) => {};
  // Only a sending call passes a second argument. List reads are answered at once with an empty
  // list, while the send waits for answerLate.
  mockRest.mockImplementation((_path: string, init?: object) => (init ? new Promise((resolve) => (answerLate = resolve)) : Promise.resolve(answer([]))));
  await render(<SupportPanel businessId="a/b" />);
  expect(await screen.findByText("No request is saved yet.")).toBeTruthy();
  await press("New request");
  await press("Send request");
  await press("Close");
  await press("New request");
  await fireEvent.changeText(screen.getByLabelText("Note"), "Another one");
  // The first request is answered while the second sheet is open: its message appears, and the new
  // sheet keeps its note.
  await act(async () => answerLate(answer({})));
  expect(screen.getByText("Request sent. Tovrek support will review it.")).toBeTruthy();
  expect(screen.getByLabelText("Note").props.value).toBe("Another one");
  // One read and one send, both at the list's address, with the slash in the gym's id encoded.
  expect(mockRest.mock.calls.map(([path]) => path)).toEqual(Array(2).fill("/api/v1/businesses/a%2Fb/owner-requests"));

  mockRest.mockResolvedValue(answer({}, 403));
  await press("Send request");
  expect(screen.getByText("Only the gym owner can send a support request.")).toBeTruthy();
  // A rejected call leaves it unknown whether the request arrived, so the wording differs from
  // that of a refusal.
  mockRest.mockRejectedValue(new Error("no answer"));
  await press("Send request");
  expect(screen.getByText(/^May have been saved/)).toBeTruthy();
});

test("an answer that is no list is the server's fault", async () => {
  mockRest.mockResolvedValue(answer({ requests: [] }));
  await render(<SupportPanel businessId="gym" />);
  expect(await screen.findByText("Something went wrong")).toBeTruthy();
});
