/*
 * Drives the invoicing hook without a screen and checks when its review and notice end. The api is
 * a mock whose list is empty, while the invoices that the hook is given come in through `known`,
 * so each test plays a newer state of the record by rerendering with other props.
 */
import { act, renderHook } from "@testing-library/react-native";
import { forgetInvoiceRegister } from "@/data/local/invoice-register";
import type { LocalPeriod } from "@/data/local/readers";
import type { MemberInvoices } from "./use-member-invoices";
import { usePeriodInvoicing } from "./use-period-invoicing";

const mockInvoices = { issue: jest.fn(), list: jest.fn(async () => ({ invoices: [] })) };
jest.mock("@/api/gym-api", () => ({ gymApi: () => ({ membershipInvoices: mockInvoices }) }));

/**
 * The facts are spread last, so a test can set the links between a voided invoice and its
 * replacement, which are null otherwise.
 */
const invoice = (id: string, facts: object) => ({ id, membershipPeriodId: "p", replacementInvoiceId: null, replacesInvoiceId: null, ...facts });
const listOf = (...invoices: object[]) => ({ status: "ready", invoices, askedAt: 0 }) as unknown as MemberInvoices;
/**
 * An owner and an unarchived record: `issue` returns before it sends anything if either is
 * different.
 */
const facts = { accountId: "a", businessId: "gym", isOwner: true, isArchived: false, homeBranchId: null as string | null };

afterEach(forgetInvoiceRegister);

test("whoever looks at a replacement that a colleague has issued meanwhile is told", async () => {
  const { result, rerender } = await renderHook(usePeriodInvoicing, { initialProps: { ...facts, known: listOf(invoice("old", { status: "voided" })) } });
  await act(async () => result.current.startReview("p", "old"));
  expect(result.current.review).not.toBeNull();
  // The first invoice of the period is now "new", not the "old" one under review. The hook sees
  // this while it renders, ends the review and puts the notice in its place.
  const replaced = [invoice("new", { status: "active", replacesInvoiceId: "old" }), invoice("old", { status: "voided", replacementInvoiceId: "new" })];
  await rerender({ ...facts, known: listOf(...replaced) });
  expect([result.current.review, result.current.notice]).toEqual([null, expect.objectContaining({ text: expect.stringMatching(/has an active invoice/) })]);
});

test("a member without a home branch is refused an invoice, which is said until they have one", async () => {
  mockInvoices.issue.mockRejectedValue({ status: 409, data: { error: "member must have a home branch before invoicing" } });
  const known = listOf();
  const { result, rerender } = await renderHook(usePeriodInvoicing, { initialProps: { ...facts, known } });
  await act(async () => result.current.issue({ id: "p", status: "current" } as LocalPeriod));
  expect(result.current.notice?.text).toMatch(/^Assign a home branch to this member/);
  // A new list alone does not end a notice of a missing invoice, as it would end one whose outcome
  // is unknown.
  await rerender({ ...facts, known: listOf() });
  expect(result.current.notice).not.toBeNull();
  // The notice holds the branch from the time of the attempt, null here. It is over as soon as the
  // member's branch differs from that.
  await rerender({ ...facts, known, homeBranchId: "b" });
  expect(result.current.notice).toBeNull();
});
