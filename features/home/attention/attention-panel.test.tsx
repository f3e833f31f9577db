/*
 * Renders the attention panel in a test router, with the staff API replaced by one mock for each
 * call. The cases set the account's role and grants, then check which rows appear, which money
 * calls go out, and how a failed read is tried again. The last one builds nested navigators to see
 * where a row leads. Shared answers are set anew before each test, but the account's own are left
 * to the test.
 */
import { act, fireEvent, screen } from "@testing-library/react-native";
import { Stack } from "expo-router";
import { Tabs } from "expo-router/js-tabs";
import { renderRouter, testRouter } from "expo-router/testing-library";
import { Text } from "react-native";
import { forgetInvoiceRegister } from "@/data/local/invoice-register";
import { AttentionPanel } from "./attention-panel";

jest.mock("@/platform/network/network-state", () => ({
  readNetworkState: async () => ({ connected: true, internetReachable: true }),
  subscribeNetworkState: () => () => {},
}));

/**
 * Jest lifts the mock factories above the imports and lets them use only outer names that begin
 * with "mock". The factory below wraps each call in a function, so this object is read when a call
 * is made and not while the module loads.
 */
const mockServer = { me: jest.fn(), today: jest.fn(), mine: jest.fn(), invoices: jest.fn(), queue: jest.fn() };
jest.mock("@/api/staff-api", () => ({
  staffApi: {
    base: { me: () => mockServer.me() },
    forBusiness: () => ({
      gymSummary: { today: () => mockServer.today() },
      financeCapabilities: { mine: () => mockServer.mine() },
      membershipInvoices: { list: () => mockServer.invoices() },
      membershipPayments: { queue: () => mockServer.queue() },
    }),
  },
}));

const answer = (call: keyof typeof mockServer, data: unknown) => mockServer[call].mockResolvedValue(data);
/**
 * Sets both answers that decide what is shown: the role in the gym and the grants, each given
 * without a branch.
 */
const memberWith = (role: string, ...capabilities: string[]) => {
  answer("me", { account: { id: "staff" }, memberships: [{ business_id: "gym", role }] });
  answer("mine", { grants: capabilities.map((capability) => ({ capability, branchId: null })) });
};
/**
 * Keeps the part of each label before the first colon, so the cases do not depend on the figures
 * after it. The "Try again" button has no colon and is not counted as a row.
 */
const rows = () => screen.queryAllByRole("button", { name: /: / }).map(({ props }) => (props.accessibilityLabel ?? props["aria-label"]).split(":")[0]);
const open = () => renderRouter({ index: () => <AttentionPanel businessId="gym" /> });

afterEach(forgetInvoiceRegister);
// The reset also removes answers, not just recorded calls. "me" and "mine" get none here, so a
// test must set them before it opens the panel.
beforeEach(() => {
  for (const call of Object.values(mockServer)) call.mockReset();
  answer("today", { periods: { expiringSoon: 2, activeWithoutCurrentPeriod: 0 } });
  answer("invoices", { outstandingByCurrency: [{ currency: "INR", outstandingAmountMinor: 5000, invoiceCount: 1 }] });
  answer("queue", { reports: [{ currency: "INR", remainingAmountMinor: 300 }] });
});

test.each([
  { who: "the owner, without a grant", role: "owner", grants: [], shows: ["Payments to confirm", "Expiring in 7 days", "Outstanding balances"], asks: [1, 1] },
  { who: "who may read invoices", role: "admin", grants: ["membership_invoices.read"], shows: ["Expiring in 7 days", "Outstanding balances"], asks: [1, 0] },
  { who: "the desk without a grant", role: "reception", grants: [], shows: ["Expiring in 7 days"], asks: [0, 0] },
])("$who is shown, and the server asked for, only what the rights open", async ({ role, grants, shows, asks }) => {
  memberWith(role, ...grants);
  await open();
  expect(rows()).toEqual(shows);
  // Counts are capped at one: [1, 0] means that invoices were asked for at least once and the
  // payment queue never. Repeated reads do not fail the case.
  expect([mockServer.invoices, mockServer.queue].map(({ mock }) => Math.min(1, mock.calls.length))).toEqual(asks);
});

test("who does not belong to the gym sees no panel", async () => {
  answer("me", { account: { id: "staff" }, memberships: [] });
  answer("mine", { grants: [] });
  await open();
  expect(screen.queryByText("Needs attention")).toBeNull();
});

test("with nothing to do, money that could not be read can be asked for again", async () => {
  memberWith("owner");
  answer("today", { periods: { expiringSoon: 0, activeWithoutCurrentPeriod: 0 } });
  answer("invoices", { outstandingByCurrency: [] });
  // Only the queue fails. The other answers are empty, so "Nothing pending" stands next to the
  // button that asks again.
  mockServer.queue.mockRejectedValue({ status: 500 });
  await open();
  expect(screen.getByText("Nothing pending")).toBeTruthy();
  // The queue answers from here on, so the press must both bring its row and take "Nothing
  // pending" away.
  answer("queue", { reports: [{ currency: "INR", remainingAmountMinor: 300 }] });
  await act(async () => fireEvent.press(screen.getByRole("button", { name: "Try again" })));
  expect([rows(), screen.queryByText("Nothing pending")]).toEqual([["Payments to confirm"], null]);
});

test("follow-ups lead back to the list that is open in its tab, whatever was opened from it", async () => {
  memberWith("reception");
  // The attention screen lies in the outer stack, above the tabs, while the list and the records
  // share a stack inside the members tab.
  const routes = {
    "staff/live/_layout": () => <Stack />,
    "staff/live/(tabs)/_layout": () => (
      <Tabs>
        <Tabs.Screen name="members" />
      </Tabs>
    ),
    "staff/live/(tabs)/members/_layout": () => <Stack />,
    "staff/live/(tabs)/members/index": () => <Text>List</Text>,
    "staff/live/(tabs)/members/[memberId]": () => <Text>Record</Text>,
    "staff/live/needs-attention": () => <AttentionPanel businessId="gym" />,
  };
  await renderRouter(routes, { initialUrl: "/staff/live/members" });
  // One round would not show whether visits pile up; the second starts from where the first link
  // led.
  for (const member of ["ana", "ben"]) {
    await testRouter.push(`/staff/live/members/${member}`);
    await testRouter.push("/staff/live/needs-attention");
    await fireEvent.press(screen.getByRole("button", { name: /^Expiring in 7 days: / }));
  }
  // Hidden screens count as well. A second copy of the list, or a record left above it, would make
  // more than one match.
  expect(screen.getAllByText(/^(List|Record)$/, { includeHiddenElements: true })).toHaveLength(1);
});
