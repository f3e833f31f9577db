import { act, renderHook } from "@testing-library/react-native";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { usePaymentReport } from "./use-payment-report";

const mockReport = jest.fn();
jest.mock("@/api/gym-api", () => ({ gymApi: () => ({ membershipPayments: { report: mockReport } }) }));
jest.mock("@/platform/page/confirm-dialog", () => ({ confirmDialog: jest.fn() }));
jest.mock("@/platform/storage/secure-storage", () => jest.requireActual("@/platform/storage/secure-storage.node"));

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
  const answer = Promise.withResolvers<never>();
  mockReport.mockReturnValue(answer.promise);
  const open = () => renderHook(() => usePaymentReport({ accountId: "staff", businessId: "gym" }, null));
  const [left, stays] = [await open(), await open()];
  for (const { result } of [left, stays]) await act(async () => result.current.submitFirst(INPUT, { ...MONEY, memberLabel: "Asha", branchName: "North" }));
  await left.unmount();
  await act(async () => answer.reject(failure));
  expect(stays.result.current.problem).toMatch(inForm);
  expect(jest.mocked(confirmDialog).mock.calls).toEqual([[expect.objectContaining({ message: expect.stringMatching(told) })]]);
});
