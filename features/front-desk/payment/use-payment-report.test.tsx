/*
 * Runs the payment report hook against a mocked gym API, network reader and confirm dialog. The
 * first table checks what staff are told when a request fails after they have left the form, the
 * second which time goes out with a report. Each case renders the hook, submits through
 * submitFirst and looks at the arguments that reached the mocks. The silent connection module is
 * real and keeps its state between cases, so the second table clears it first.
 */
import { act, renderHook } from "@testing-library/react-native";
import { readNetworkState } from "@/platform/network/network-state";
import { noteNoAnswer, tellAnswered } from "@/platform/network/silent-connection";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { usePaymentReport } from "./use-payment-report";

const mockReport = jest.fn();
jest.mock("@/api/gym-api", () => ({ gymApi: () => ({ membershipPayments: { report: mockReport } }) }));
jest.mock("@/platform/network/network-state", () => ({ readNetworkState: jest.fn(), subscribeNetworkState: jest.fn() }));
jest.mock("@/platform/page/confirm-dialog", () => ({ confirmDialog: jest.fn() }));
jest.mock("@/platform/storage/secure-storage", () => jest.requireActual("@/platform/storage/secure-storage.node"));

/**
 * 150_050 minor units are 1,500.50 rupees, which is the amount that the unanswered case expects in
 * the dialog.
 */
const MONEY = { amountMinor: 150_050, currency: "INR", method: "upi" };
const INPUT = { ...MONEY, memberId: "member", receivingBranchId: "north", reportedMoneyAt: null, reportedExternalReference: null };

beforeEach(() => jest.mocked(confirmDialog).mockClear());

test.each([
  {
    end: "got no answer",
    failure: new TypeError("Network request failed"),
    inForm: /need internet/,
    told: /^Asha: May have been saved — check before retrying\.\n\n₹1,500\.50/,
  },
  { end: "was refused for want of a session", failure: { status: 401 }, inForm: /^Your session has ended/, told: /^Asha: This was not saved, because your/ },
  { end: "was refused", failure: { status: 403 }, inForm: /payment access/, told: /^Asha: You do not have payment access/ },
])("whoever has left the form of a UPI payment that $end hears what became of it", async ({ failure, inForm, told }) => {
  // The request stays open until the test rejects it, so that one form can leave while its report
  // is still on the way. Both forms wait on this one promise, and a single rejection ends both.
  const answer = Promise.withResolvers<never>();
  mockReport.mockReturnValue(answer.promise);
  const open = () => renderHook(() => usePaymentReport({ accountId: "staff", businessId: "gym" }, null));
  // The same failure is watched from two sides: the form that left must be answered by the dialog,
  // the one that stays by its own problem text.
  const [left, stays] = [await open(), await open()];
  for (const { result } of [left, stays]) await act(async () => result.current.submitFirst(INPUT, { ...MONEY, memberLabel: "Asha", branchName: "North" }));
  await left.unmount();
  await act(async () => answer.reject(failure));
  expect(stays.result.current.problem).toMatch(inForm);
  // Whether somebody reads it there is looked at a moment later. A test that had ended by then would leave its dialog to the next one.
  await act(() => new Promise((resolve) => setTimeout(resolve, 0)));
  // Exactly one call is expected for two failed reports, so a dialog for the form that is still
  // open would fail the case too.
  expect(jest.mocked(confirmDialog).mock.calls).toEqual([[expect.objectContaining({ message: expect.stringMatching(told) })]]);
});

test.each([
  { rule: "cash over a network counts when the server hears of it", method: "cash", connected: true, at: null },
  { rule: "cash without a network takes its time along", method: "cash", connected: false, at: expect.stringMatching(/Z$/) },
  { rule: "so does cash over a network that leads nowhere", method: "cash", connected: true, unanswered: "/sync", at: expect.stringMatching(/Z$/) },
  { rule: "a time that was typed stays", method: "cash", connected: false, typedAt: "2026-11-19T09:00:00.000Z", at: "2026-11-19T09:00:00.000Z" },
  { rule: "a transfer has no time of its own, since it may arrive on another day", method: "bank_transfer", connected: false, at: null },
])("$rule", async ({ method, connected, unanswered, typedAt = null, at }) => {
  tellAnswered();
  // The network mock still says connected here; only this note makes the hook doubt the server and
  // stamp the cash.
  if (unanswered) noteNoAnswer(unanswered);
  jest.mocked(readNetworkState).mockResolvedValue({ connected, internetReachable: null });
  // The reset drops the calls of earlier cases, since the check below wants a single one.
  mockReport.mockReset().mockResolvedValue({});
  const { result } = await renderHook(() => usePaymentReport({ accountId: "staff", businessId: "gym" }, null));
  const input = { ...INPUT, method, reportedMoneyAt: typedAt };
  await act(async () => result.current.submitFirst(input, { ...MONEY, method, memberLabel: "Asha", branchName: "North" }));
  expect(mockReport.mock.calls).toEqual([[expect.objectContaining({ reportedMoneyAt: at })]]);
});
