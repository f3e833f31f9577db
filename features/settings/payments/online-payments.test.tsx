/*
 * Renders the owner's online payments panel against a mocked API and checks what it offers and
 * says, above all when a request fails. The open helper prepares the answers, renders the panel
 * and waits for the events section; each test then presses buttons by name and reads the screen.
 * Covered are the actions on offer, the body of a repeated save, an issued webhook address and a
 * failed removal.
 */
import { fireEvent, render, screen } from "@testing-library/react-native";
import type { PaymentCollection } from "@/features/settings/setting-reads";
import { OnlinePaymentsPanel } from "./online-payments-panel";

const mockApi = {
  razorpayConfig: { get: jest.fn(), save: jest.fn(), remove: jest.fn(), rotateWebhookToken: jest.fn() },
  razorpayPayments: { events: jest.fn() },
};
// Jest hoists this above the imports and lets the factory use outer variables whose names begin
// with "mock". mockApi is read when forBusiness is called, not when the factory runs.
jest.mock("@/api/staff-api", () => ({ staffApi: { forBusiness: () => mockApi } }));
jest.mock("@/platform/network/network-state", () => ({
  readNetworkState: async () => ({ connected: true, internetReachable: true }),
  subscribeNetworkState: () => () => {},
}));

const press = (name: string) => fireEvent.press(screen.getByRole("button", { name }));

async function open({ configured = true, razorpayAvailable = true, mode = "razorpay" }) {
  const config = { configured, mode: configured ? "live" : null, enabled: false, keyIdLast4: configured ? "9xyz" : null };
  mockApi.razorpayConfig.get.mockResolvedValue({ config, webhookPath: null });
  // The failed read of events brings up "Try loading events again", the last button in the
  // expected lists.
  mockApi.razorpayPayments.events.mockRejectedValue({ status: 500 });
  const data = { mode, razorpayAvailable } as PaymentCollection;
  await render(<OnlinePaymentsPanel businessId="gym" canManage collection={{ status: "ready", data, refreshing: false, reload: () => {} }} />);
  // The events section is drawn inside the gate for the configuration, so finding it means that
  // the configuration has been read.
  await screen.findByText("Received events");
}

const actions = () => screen.getAllByRole("button").map((button) => button.props["aria-label"] ?? button.props.accessibilityLabel);

test.each([
  { rule: "without the service on this server only removal is left", setup: { razorpayAvailable: false }, shown: ["Remove stored credentials"] },
  {
    rule: "while the gym collects otherwise, credentials wait",
    setup: { mode: "cash" },
    shown: ["Record webhook receipts", "Remove stored credentials"],
  },
  {
    rule: "a gym without credentials has none to remove",
    setup: { configured: false },
    shown: ["Record webhook receipts", "Update credentials", "Rotate webhook URL"],
  },
])("$rule", async ({ setup, shown }) => {
  await open(setup);
  // Compares the whole list in screen order, so an extra, missing or moved button fails the test.
  expect(actions()).toEqual(["About Online payments", ...shown, "Try loading events again"]);
});

test("an unclear save sends the same body again, a changed field makes another one", async () => {
  const { save } = mockApi.razorpayConfig;
  save.mockRejectedValue(new Error("no answer"));
  await open({});
  await press("Update credentials");
  await fireEvent.changeText(screen.getByLabelText("Webhook secret"), "hook-secret");
  // Both presses go unanswered, and the form stays open with its fields untouched in between.
  for (const _press of [1, 2]) {
    await press("Save credentials");
    expect(screen.getByText(/^May have been saved/)).toBeTruthy();
  }
  await fireEvent.changeText(screen.getByLabelText("Webhook secret"), "hook-secret-2");
  save.mockRejectedValue({ status: 401 });
  await press("Save credentials");
  expect(screen.getByText("Only the gym owner can manage online payments.")).toBeTruthy();
  const bodies = save.mock.calls.map(([body]) => body);
  expect(bodies).toEqual([{ webhookSecret: "hook-secret" }, { webhookSecret: "hook-secret" }, { webhookSecret: "hook-secret-2" }]);
  // Equal content is not enough here: toBe demands that the retry sends the very same object, not
  // one built again.
  expect(bodies[1]).toBe(bodies[0]);
});

test.each([
  { change: "unanswered", answer: new Error("no answer"), shown: 0 },
  { change: "refused", answer: { status: 403 }, shown: 1 },
])("an issued address is still offered unless it may have been replaced: $change", async ({ answer, shown }) => {
  const { rotateWebhookToken } = mockApi.razorpayConfig;
  // The first rotation succeeds and the second gets the answer under test. Unanswered, it may have
  // replaced the address, so none is shown; refused with 403, it changed nothing and the first
  // address stays.
  rotateWebhookToken.mockResolvedValueOnce({ config: { configured: true }, webhookPath: "/webhooks/first" }).mockRejectedValueOnce(answer);
  await open({});
  await press("Rotate webhook URL");
  expect(screen.getByText(/webhooks\/first$/)).toBeTruthy();
  await press("Rotate webhook URL");
  // The configuration was read with a null webhookPath, so an address on screen can only come from
  // the rotation.
  expect(screen.queryAllByText(/webhooks\/first$/)).toHaveLength(shown);
});

test("a failed removal leaves its question open", async () => {
  mockApi.razorpayConfig.remove.mockRejectedValue({ status: 404 });
  await open({});
  await press("Remove stored credentials");
  await press("Yes, remove the credentials");
  expect(screen.getByText("No Razorpay configuration exists for this gym.")).toBeTruthy();
  // The question outlives the failure, so it takes this press to close it.
  await press("Keep them");
  expect(screen.queryByRole("button", { name: "Yes, remove the credentials" })).toBeNull();
});
