/*
 * Shows the expense claims with two sheets: one to record a claim, one to reimburse it. The
 * section's openSheet decides which sheet is visible, and the buttons only set it. Recording needs
 * a self-claim permission and at least one branch that it covers; reimbursing needs its own
 * permission and a claim not yet reimbursed. While a claim attempt is held outside its sheet, that
 * attempt takes the place of the recording part and the reimbursement button is hidden.
 */
import { HeldAttempt } from "@/features/finance/kit/attempt/attempt-form";
import { statusLabel, statusTone } from "@/features/finance/kit/money-words";
import { FinanceSheet } from "@/features/finance/kit/records/finance-sheet";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { RecordRows } from "@/features/finance/kit/records/record-rows";
import type { ExpenseClaim } from "@/features/finance/suppliers/supplier-records";
import { categoryLabel } from "@/features/finance/suppliers/supplier-tables";
import { useGymBranches, useSupplierList } from "@/features/finance/suppliers/use-supplier-lists";
import type { SupplierTabProps } from "@/features/finance/suppliers/use-suppliers-section";
import { ActionButton } from "@/ui/blocks/action-button";
import { formatDay } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";
import { ClaimForm } from "./claim-form";
import { claimBranches, mayClaim } from "./claim-record";
import { ReimburseForm } from "./reimburse-form";
import { claimsToReimburse } from "./reimbursement";
import { RECORD_CLAIM, useClaim } from "./use-claim";
import { REIMBURSE } from "./use-reimbursement";

/** What staff paid for the gym from their own pocket. */
export function ClaimsTab({ section, permissions }: Pick<SupplierTabProps, "section" | "permissions">) {
  // Both sheets compare this one value with their own name, so opening one closes the other.
  const { openSheet, open, close } = section;
  const { businessId } = section.context;
  // Reimbursed claims stay in this list and are shown. That is why the reimbursement button asks
  // claimsToReimburse again instead of looking at the number of rows.
  const claims = useSupplierList(businessId, async (api) => (await api.claims.list()).claims);
  // Read whatever the permissions are, since a hook may not be called conditionally. Only the
  // panel further down depends on mayClaim.
  const branches = useGymBranches(businessId);
  // Called in the tab because isHeldOutside is needed here, outside the form, in two places.
  const entry = useClaim(section);
  return (
    <>
      {entry.isHeldOutside ? (
        <HeldAttempt action="Record claim" {...entry.frame} />
      ) : mayClaim(permissions) ? (
        <QueryPanel query={branches} what="branches" section="Finance">
          {(active) => {
            // This can be empty although mayClaim said yes: a permitted id may belong to none of
            // the branches that were read. The note then stands in for the button.
            const offered = claimBranches(active, permissions);
            return offered.length === 0 ? (
              <Note text="No branch grants you self-claim permission yet." />
            ) : (
              <>
                <ActionButton label="Record a claim" onPress={() => open(RECORD_CLAIM)} />
                <FinanceSheet title="Record a personally funded claim" visible={openSheet === RECORD_CLAIM} onClose={close}>
                  <ClaimForm entry={entry} branches={offered} />
                </FinanceSheet>
              </>
            );
          }}
        </QueryPanel>
      ) : null}
      <QueryPanel query={claims} what="expense claims" section="Finance">
        {(rows) =>
          rows.length === 0 ? (
            <Note text="No expense claims." />
          ) : (
            <>
              <RecordRows
                records={rows}
                describe={describeClaim}
                below={
                  !entry.isHeldOutside && permissions.canReimburse && claimsToReimburse(rows).length > 0 ? (
                    <ActionButton variant="quiet" label="Verify a reimbursement" onPress={() => open(REIMBURSE)} />
                  ) : null
                }
              />
              <FinanceSheet title="Verify a reimbursement" visible={openSheet === REIMBURSE} onClose={close}>
                <ReimburseForm section={section} claims={rows} />
              </FinanceSheet>
            </>
          )
        }
      </QueryPanel>
    </>
  );
}

/**
 * The row leads with what is still owed, as the record states it, and nothing is subtracted here.
 * For 100000 claimed, 40000 reimbursed and 60000 outstanding, the value is the formatted 60000 and
 * the other two go into the line below the title.
 */
function describeClaim({ category, currency, amountMinor, reimbursedAmountMinor, outstandingAmountMinor, incurredOn, status }: ExpenseClaim) {
  // Each claim is formatted in its own currency, which need not be that of its neighbour.
  const money = (minor: number) => formatMinorCurrency(minor, currency);
  return {
    title: `${categoryLabel(category)} claim`,
    meta: `incurred ${formatDay(incurredOn)} · of ${money(amountMinor)} · reimbursed ${money(reimbursedAmountMinor)}`,
    value: money(outstandingAmountMinor),
    status: statusLabel(status),
    statusTone: statusTone(status),
  };
}
