/*
 * Runs the report screen's gate against a mocked gym API to check how reporting rights and a held
 * report interact. The rights answer can be swapped during a test, and announcing a change makes
 * the gate ask again. Together the tests show that losing the right does not discard typed work,
 * and lacking it does not stop staff from settling a report already held.
 */
import { act, fireEvent, screen } from "@testing-library/react-native";
import { renderRouter } from "expo-router/testing-library";
import { noteChange } from "@/api/saves";
import { Place } from "@/testing/bar-place";
import { paymentAttemptStore } from "./payment-attempt-store";
import { startPaymentAttempt } from "./payment-submission";
import { ReportGate } from "./report-gate";

/**
 * Jest moves `jest.mock` calls above the other code and lets their factories use outside variables
 * only if the names begin with `mock`.
 */
const mockReport = jest.fn();
const mockRights = jest.fn();
jest.mock("@/features/frame/open-screen", () => ({ openScreen: jest.fn() }));
jest.mock("@/api/gym-api", () => ({
  gymApi: () => ({
    financeCapabilities: { mine: mockRights },
    branches: { list: async () => [{ id: "north", name: "North" }] },
    gymSummary: { today: async () => ({ timezone: "Asia/Kolkata" }) },
    membershipPayments: { report: mockReport, endpoints: { list: async () => ({ endpoints: [] }) } },
  }),
}));
jest.mock("@/platform/storage/secure-storage", () => jest.requireActual("@/platform/storage/secure-storage.node"));

const SCOPE = { accountId: "staff", businessId: "gym" };
const MONEY = { amountMinor: 150_050, currency: "INR", method: "cash" } as const;
const INPUT = { ...MONEY, memberId: "member", receivingBranchId: "north", reportedMoneyAt: null, reportedExternalReference: null };
const DENIED = "Payment reporting unavailable";

const rights = (...capabilities: string[]) => ({
  role: "reception",
  ownerImplicit: false,
  grants: capabilities.map((capability) => ({ capability, branchId: null })),
});
// Each test starts without any grant and adds what it needs.
beforeEach(() => mockRights.mockResolvedValue(rights()));

const open = () =>
  renderRouter({
    index: () => (
      <Place>
        <ReportGate {...SCOPE} gymName="This gym" online initialMemberId={null} />
      </Place>
    ),
  });

test("whoever waits for the right gets the form once the owner has given it, and keeps what was typed when it is taken back", async () => {
  await open();
  expect(await screen.findByText(DENIED)).toBeTruthy();
  mockRights.mockResolvedValue(rights("finance.payment.report_pending"));
  await act(async () => noteChange());
  const amount = await screen.findByLabelText("Reported amount in INR");
  await fireEvent.changeText(amount, "1500");
  mockRights.mockResolvedValue(rights());
  await act(async () => noteChange());
  // Three reads: one on opening and one after each announced change. The form and its 1500 survive
  // the last one, although the right is gone.
  expect([mockRights.mock.calls.length, amount.props.value, screen.queryByText(DENIED)]).toEqual([3, "1500", null]);
});

test("whoever has no right to report settles what is held, and gets no form for a new payment", async () => {
  // Stored before the screen opens, as if an earlier visit had left it behind.
  await paymentAttemptStore.forGym("staff", "gym").write(startPaymentAttempt("key", INPUT, { ...MONEY, memberLabel: "Asha", branchName: "North" }));
  // A 403 is a plain refusal, yet it does not release the held report; staff must first say that
  // they checked.
  mockReport.mockRejectedValue({ status: 403 });
  const first = await open();
  await fireEvent.press(await screen.findByRole("button", { name: "Retry same report" }));
  expect(await screen.findByText(/^You do not have payment access/)).toBeTruthy();
  await fireEvent.press(screen.getByText("I checked Payments — it is not there"));
  await fireEvent.press(screen.getByRole("button", { name: "Start a new payment" }));
  expect(screen.getByText(DENIED)).toBeTruthy();
  // Opening the screen afresh shows that the report was removed from the store, not just from
  // view.
  await first.unmount();
  await open();
  expect(await screen.findByText(DENIED)).toBeTruthy();
  expect(await paymentAttemptStore.forGym("staff", "gym").read()).toBeNull();
});
