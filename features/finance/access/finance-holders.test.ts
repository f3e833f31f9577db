/*
 * Pins down how grants turn into rights: which are listed and how they are worded, what counts as
 * holding one, and which of them open spending.
 */
import { canSeeSpending, holdsCapability } from "@/features/finance/kit/finance-capabilities";
import { listFinanceHolders } from "./finance-holders";

/**
 * The base for the other grants, which spread it and change only what their case is about.
 */
const grant = { id: "1", assignmentId: "asha", capability: "finance.payment.confirm", branchId: "main", status: "active" } as const;
const eligibleAssignments = [{ assignmentId: "asha", displayName: "Asha Rao", role: "admin" }];

test("only rights that still hold are listed, also those of somebody who has left", () => {
  // Drops the status altogether. A grant without one counts as active, since only "revoked" is
  // filtered out; its assignment is not among the eligible ones, so no name is shown.
  const { status: _, ...ofOldServer } = { ...grant, id: "2", assignmentId: "gone", branchId: null };
  const grants = [grant, ofOldServer, { ...grant, id: "3", status: "revoked" } as const];
  expect(listFinanceHolders({ grants, eligibleAssignments })).toEqual([
    { id: "1", title: "Confirm payments", meta: "Asha Rao (admin) · one branch" },
    { id: "2", title: "Confirm payments", meta: "Inactive assignment · all branches" },
  ]);
  expect(listFinanceHolders({ grants: [{ ...grant, status: "revoked" }], eligibleAssignments })).toEqual([]);
});

test("a right at one branch counts as held, and no other right with it", () => {
  // The grant covers only the branch "main", yet the question names no branch and is answered with
  // yes.
  expect(holdsCapability("admin", [grant], "finance.payment.confirm")).toBe(true);
  expect(holdsCapability("admin", [grant], "finance.payment.verify_noncash")).toBe(false);
  // The owner needs no grant for it.
  expect(holdsCapability("owner", [], "finance.payment.verify_noncash")).toBe(true);
});

// Each right is held alone and for all branches, so no other can be what opens spending.
test.each([
  ["finance.payment.report_pending", true],
  ["finance.claim.read", true],
  ["finance.claim.submit_self", false],
  ["finance.cash_deposit.resolve_discrepancy", false],
  ["membership_invoices.read", false],
] as const)("%s alone opens spending: %s", (capability, opens) => {
  expect(canSeeSpending("reception", [{ capability, branchId: null }])).toBe(opens);
});
