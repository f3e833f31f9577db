/*
 * Checks what finance forms do when a newer record arrives under somebody who has already begun to
 * type. Rerendering a hook with a changed record plays the colleague whose write has just been
 * read. The mocked business calls fail as on a lost connection, so a submitted request ends with
 * an unknown outcome and stays held. From there the tests follow two rules: a sum that may be the
 * colleague's same money is questioned once, and a form keeps the record it was begun on until its
 * request is given up.
 */
import { act, renderHook } from "@testing-library/react-native";
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import type { Invoice } from "@/features/finance/invoices/invoice";
import { useInvoiceVoid } from "@/features/finance/invoices/use-invoice-void";
import type { PaymentReport } from "@/features/finance/payments/payment-report";
import type { ReportTabProps } from "@/features/finance/payments/report-tab-props";
import { useConfirmation } from "@/features/finance/payments/use-confirmation";
import { useBillActions } from "@/features/finance/suppliers/bills/use-bill-actions";
import { usePayout } from "@/features/finance/suppliers/payouts/use-payout";
import type { SupplierBill, SupplierPermissions } from "@/features/finance/suppliers/supplier-records";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import type { UseFinanceAttempt } from "./use-finance-attempt";

/**
 * The name has to start with "mock", or Jest refuses it in a factory that it hoists above the
 * imports. The rejection carries no status, so it is no definite refusal.
 */
const mockLost = async () => Promise.reject(new TypeError("Network request failed"));
jest.mock("@/features/finance/kit/business-api", () => ({
  requireBusinessApi: () => ({
    branches: { list: mockLost },
    membershipInvoices: { void: mockLost },
    membershipPayments: { eligibleInvoices: mockLost, endpoints: { available: mockLost }, confirm: mockLost },
    supplierFinance: { bills: { history: mockLost, dispute: mockLost } },
  }),
}));
jest.mock("@/platform/network/network-state", () => ({ readNetworkState: async () => ({}), subscribeNetworkState: () => () => {} }));

/**
 * The cast lets three fields pass for the whole context. A hook that comes to read another one
 * gets undefined here.
 */
const context = { accountId: "account", businessId: "gym", role: "owner" } as FinanceSectionContext;
/**
 * Typed as `Partial` first, so that the given fields are still checked before the cast claims the
 * rest.
 */
const told: Partial<SupplierSection> = { context, openSheet: "bill", branchName: () => undefined };
const section = told as SupplierSection;

type Shown = { id: string; currency: string; status: string };
/**
 * The id stays the same whatever the status, so a rerender is a newer state of one record and not
 * another record.
 */
const stateOf = (status: string): Shown => ({ id: "record", currency: "INR", status });

test("whoever enters the amount of a bill after a colleague is told, and sees that amount", async () => {
  const billOf = (effectiveAmountMinor: number | null) => ({ id: "bill", currency: "INR", effectiveAmountMinor }) as SupplierBill;
  const { result, rerender } = await renderHook((newest: SupplierBill) => useBillActions(section, newest), { initialProps: billOf(null) });
  // The typed 3000 is 300000 in minor units and differs from the 350000 that arrives next, so
  // sending it would contradict the colleague's amount.
  await act(async () => result.current.change({ billedAmount: "3000", billedReason: "By post" }));
  await rerender(billOf(350_000));
  await act(async () => result.current.recordAmount());
  const { bill, frame } = result.current;
  // The problem stands in `validation` and no attempt is held: the form stopped before sending.
  // The bill shown is already the new one.
  expect([bill.effectiveAmountMinor, frame.form.validation, frame.form.attempt]).toEqual([350_000, "The amount of this bill has changed meanwhile.", null]);
});

test("whoever confirms a part of a report after a colleague is asked once whether it is the same money", async () => {
  const reportOf = (remainingAmountMinor: number) => ({ id: "report", currency: "INR", method: "cash", remainingAmountMinor }) as PaymentReport;
  const props = { context, amend: () => {}, host: {} } as unknown as ReportTabProps;
  const { result, rerender } = await renderHook((report: PaymentReport) => useConfirmation({ ...props, report }), { initialProps: reportOf(150_000) });
  await act(async () => result.current.change({ portion: "500", amount: "500", advance: "500" }));
  // The remainder falls from 150000 to 100000. The missing 50000 equals the 500 rupees typed, so
  // both may mean the same money.
  await rerender(reportOf(100_000));
  const press = async () => {
    await act(async () => result.current.confirm());
    const { failure, attempt } = result.current.form;
    return failure?.message ?? attempt?.payload.reportedPortionMinor;
  };
  // The array evaluates its presses in order. The first only brings the question; the second goes
  // on to hold an attempt with the typed portion of 50000.
  expect([await press(), await press()]).toEqual([expect.stringContaining("recorded meanwhile"), 50_000]);
});

const usePaying = (bills: SupplierBill[]) => usePayout({ section, suppliers: [], bills, permissions: {} as SupplierPermissions });

test("whoever pays a part of a bill after a colleague is asked once whether it is the same money", async () => {
  const billsWith = (paidAmountMinor: number) =>
    [{ id: "bill", supplier: { id: "s" }, currency: "INR", paidAmountMinor, appliedAmountMinor: 0 }] as SupplierBill[];
  const { result, rerender } = await renderHook(usePaying, { initialProps: billsWith(0) });
  const proof = { dateText: "2026-11-19", timeText: "14:30", evidenceReference: "Line 4", accountReference: "Main", externalReference: "TX1" };
  // Entered in an `act` of its own, so the bill is chosen in a form that has already rendered with
  // its supplier.
  await act(async () => result.current.change({ supplierId: "s" }));
  await act(async () => result.current.change({ branchId: "b", billId: "bill", amount: "400", ...proof }));
  // The paid amount rises from 0 to 40000, which is exactly the 400 rupees that this form is about
  // to pay.
  await rerender(billsWith(40_000));
  const press = async () => {
    await act(async () => result.current.record());
    const { failure, attempt } = result.current.frame.form;
    return failure?.message ?? attempt?.payload.amountMinor;
  };
  expect([await press(), await press()]).toEqual([expect.stringContaining("recorded meanwhile"), 40_000]);
});

/**
 * Brings two different hooks to one shape, so that a single test can run both. `shown` is the
 * state that the form displays, which may be older than the one passed in.
 */
type Form = { shown: string; form: Pick<UseFinanceAttempt<unknown>, "attempt" | "startNew" | "noteEntry">; enter: () => void; submit: () => void };

const useVoid = (newest: Shown): Form => {
  const { invoice, setReason, form, submit } = useInvoiceVoid({ context, invoice: newest as Invoice });
  return { shown: invoice.status, form, enter: () => setReason("Wrong plan"), submit };
};
const useDispute = (newest: Shown): Form => {
  const { bill, change, frame, dispute } = useBillActions(section, newest as SupplierBill);
  return { shown: bill.status, form: frame.form, enter: () => change({ disputedAmount: "300", reason: "Torn" }), submit: dispute };
};

test.each([
  { form: "an invoice to be voided", useForm: useVoid },
  { form: "a bill to be disputed", useForm: useDispute },
])(
  "whoever gives up a request of unknown outcome sees the newest state of $form until something is entered, also when it is read late",
  async ({ useForm }) => {
    const { result, rerender } = await renderHook(useForm, { initialProps: stateOf("before") });
    // Entering something is what pins the form to "before"; the colleague's state that follows
    // must not replace it.
    await act(async () => result.current.enter());
    await rerender(stateOf("a colleague's"));
    expect(result.current.shown).toBe("before");
    await act(async () => result.current.submit());
    expect(result.current.form.attempt?.state).toBe("ambiguous");
    await act(async () => result.current.form.startNew());
    // The newer state arrives only after the request was given up, so the form has to go on
    // following the records and not just take what was there at that moment.
    await rerender(stateOf("after"));
    expect(result.current.shown).toBe("after");
    await act(async () => {
      result.current.enter();
      // Without rendered fields there is no `EntryListener` to report the entry, so the test does
      // it by hand. From here on the form is pinned to "after".
      result.current.form.noteEntry();
    });
    await rerender(stateOf("a colleague's again"));
    expect(result.current.shown).toBe("after");
  },
);
