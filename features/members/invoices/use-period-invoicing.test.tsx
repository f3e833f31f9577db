import { act, renderHook } from "@testing-library/react-native";
import type { MemberInvoices } from "./use-member-invoices";
import { usePeriodInvoicing } from "./use-period-invoicing";

const invoice = (id: string, facts: object) => ({ id, membershipPeriodId: "p", replacementInvoiceId: null, replacesInvoiceId: null, ...facts });
const listOf = (...invoices: object[]) => ({ status: "ready", invoices, askedAt: 0 }) as unknown as MemberInvoices;

test("whoever looks at a replacement that a colleague has issued meanwhile is told", async () => {
  const facts = { accountId: "a", businessId: "gym", isOwner: true, isArchived: false };
  const { result, rerender } = await renderHook(usePeriodInvoicing, { initialProps: { ...facts, known: listOf(invoice("old", { status: "voided" })) } });
  await act(async () => result.current.startReview("p", "old"));
  expect(result.current.review).not.toBeNull();
  const replaced = [invoice("new", { status: "active", replacesInvoiceId: "old" }), invoice("old", { status: "voided", replacementInvoiceId: "new" })];
  await rerender({ ...facts, known: listOf(...replaced) });
  expect([result.current.review, result.current.notice]).toEqual([null, expect.objectContaining({ text: expect.stringMatching(/has an active invoice/) })]);
});
