/*
 * Lists expense claims of staff, records new ones and pays them back. A reimbursement is a record
 * of its own that carries the claim's id, and the claim itself is not rewritten. What is still
 * owed is therefore asked of `claimAnswer` each time: to tell open claims in the list, to limit a
 * payment, and to answer the caller.
 */
import { cashMovements } from "@/server/records/cash";
import { branches } from "@/server/records/gyms";
import { claimReimbursements, type ExpenseClaim, expenseClaims } from "@/server/records/suppliers";
import { staffAssignments } from "@/server/records/team/staff";
import { refuse } from "@/server/store/refusal";
import { whereHolds } from "@/server/team/finance-rights";
import { cashLink, checkCashMovement, claimAnswer, listed, moneyAnswer, type SupplierProcedures, supplierPermissions } from "./supplier-answers";

export const expenseClaimProcedures: SupplierProcedures["claims"] = {
  list: {
    // Whatever the branch, people see their own claims.
    run: (call) => {
      const { records, assignment } = call;
      const isAtOpenBranch = whereHolds(call, ["finance.claim.read", "finance.claim.record", "finance.claim.reimburse"]);
      const claims = records.all(expenseClaims).filter((claim) => claim.claimantAssignmentId === assignment.id || isAtOpenBranch(claim));
      // A claim counts as open while anything is owed on it; one that is paid back in full is
      // settled.
      const isOpen = (claim: ExpenseClaim) => claimAnswer(records, claim).outstandingAmountMinor > 0;
      return { claims: listed(claims, isOpen).map((claim) => claimAnswer(records, claim)), permissions: supplierPermissions(call) };
    },
  },

  create: {
    allow: ({ holds, assignment }, { branchId, claimantAssignmentId }) => {
      // A null claimant means the caller, and naming one's own assignment counts the same.
      // Claiming for a colleague takes the separate right to record claims, at the branch of the
      // claim.
      const isOwnClaim = claimantAssignmentId === null || claimantAssignmentId === assignment.id;
      return holds(isOwnClaim ? "finance.claim.submit_self" : "finance.claim.record", branchId);
    },
    key: { field: "requestKey", space: "supplierFinance.claims.create" },
    // The request key is taken off here so that it is not stored as a field of the claim.
    run: ({ records, gym, assignment, now }, { requestKey: _, ...input }) => {
      records.need(branches, input.branchId, "This branch was not found.");
      const claimantAssignmentId = input.claimantAssignmentId ?? assignment.id;
      records.need(staffAssignments, claimantAssignmentId, "This staff member was not found.");
      if (input.currency !== gym.currency) refuse(400, `This gym records its claims in ${gym.currency}.`);
      // `claimantAssignmentId` has to come after the spread: the input may hold null there, which
      // would otherwise replace the resolved id.
      const claim = { ...input, id: crypto.randomUUID(), claimantAssignmentId, recordedByAssignmentId: assignment.id, createdAt: now };
      return { claim: claimAnswer(records, records.put(expenseClaims, claim)), replayed: false };
    },
  },

  reimburse: {
    // Cash from the drawer of another branch needs the right at both.
    allow: ({ records, holds }, { claimId, cashMovementId }) =>
      [records.get(expenseClaims, claimId), records.get(cashMovements, cashMovementId)].every(
        (money) => !money || holds("finance.claim.reimburse", money.branchId),
      ),
    key: { field: "requestKey", space: "supplierFinance.claims.reimburse" },
    run: ({ records, assignment, now }, { requestKey: _, ...input }) => {
      // `allow` lets an unknown claim pass, since it has no branch to check, so this is where a
      // wrong id gets its 404.
      const claim = records.need(expenseClaims, input.claimId, "This claim was not found.");
      if (input.currency !== claim.currency) refuse(400, `This claim is in ${claim.currency}.`);
      // Paying exactly the rest is accepted: with 50000 owed, 50000 passes and 50001 is refused.
      if (input.amountMinor > claimAnswer(records, claim).outstandingAmountMinor) refuse(400, "The amount is higher than what is still owed on this claim.");
      checkCashMovement(records, input, "outflow");
      // The branch is that of the claim, even when the cash came from the drawer of another one.
      const reimbursement = { ...input, branchId: claim.branchId, paidByAssignmentId: assignment.id, recordedAt: now };
      // This put comes before the answer is built, so that `claimAnswer` below works on records
      // which include this payment.
      const paid = records.put(claimReimbursements, { ...reimbursement, id: crypto.randomUUID() });
      return {
        reimbursementId: paid.id,
        claimId: paid.claimId,
        ...moneyAnswer(paid),
        paidByAssignmentId: paid.paidByAssignmentId,
        cashLink: cashLink(paid, "outflow"),
        claim: claimAnswer(records, claim),
        replayed: false,
      };
    },
  },
};
