/*
 * Shows the credits that suppliers hold and opens two forms that settle them: one for a verified
 * return, one for applying or writing off. The payouts panel is nested in the credits panel, so
 * the list and both sheets are drawn from rows that both panels hand over. The section knows which
 * sheet is open, while the credit action's state is created in the tab itself, above the sheets.
 * While that action is held outside, its frame stands above the lists and the buttons give way to
 * it.
 */
import type { ReactNode } from "react";
import { HeldAttempt } from "@/features/finance/kit/attempt/attempt-form";
import { FinanceSheet } from "@/features/finance/kit/records/finance-sheet";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { RecordRows } from "@/features/finance/kit/records/record-rows";
import type { SupplierCredit } from "@/features/finance/suppliers/supplier-records";
import { usePayouts, useSupplierList } from "@/features/finance/suppliers/use-supplier-lists";
import type { SupplierTabProps } from "@/features/finance/suppliers/use-suppliers-section";
import { ActionButton } from "@/ui/blocks/action-button";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";
import { CreditActionForm } from "./credit-action-form";
import { SupplierReturnForm } from "./supplier-return-form";
import { CREDIT_ACTION, useCreditAction } from "./use-credit-action";
import { VERIFY_RETURN } from "./use-supplier-return";

/** What suppliers hold of the gym's money, and what becomes of it. */
export function CreditsTab({ section, bills, permissions }: SupplierTabProps) {
  const { openSheet, open, close } = section;
  const { businessId } = section.context;
  const credits = useSupplierList(businessId, async (api) => (await api.credits.list()).credits);
  const payouts = usePayouts(businessId);
  // `credits.data` can still be null here, because this hook runs before any panel has handed over
  // rows; the hook then counts the bills alone as payable.
  const action = useCreditAction({ section, bills, credits: credits.data });
  // A held credit action removes both buttons, the one for returns included. Otherwise each button
  // follows its own rights. For the second, either right is enough, and the form gets the
  // permissions too so that it can tell the two actions apart.
  const buttons = action.isHeldOutside ? null : (
    <>
      {permissions.canVerifyReturn ? <ActionButton label="Verify a credit return" onPress={() => open(VERIFY_RETURN)} /> : null}
      {permissions.canApplyCredit || permissions.canWriteOff ? (
        <ActionButton variant="quiet" label="Apply credit or write off" onPress={() => open(CREDIT_ACTION)} />
      ) : null}
    </>
  );
  return (
    <>
      {action.isHeldOutside ? <HeldAttempt action="Credit action" {...action.frame} /> : null}
      <QueryPanel query={credits} what="supplier credits" section="Finance">
        {(rows) => (
          <QueryPanel query={payouts} what="supplier payouts" section="Finance">
            {(sources) => (
              <>
                <CreditList credits={rows} below={buttons} />
                <FinanceSheet title="Verify a supplier credit return" visible={openSheet === VERIFY_RETURN} onClose={close}>
                  <SupplierReturnForm section={section} credits={rows} payouts={sources} />
                </FinanceSheet>
                <FinanceSheet title="Apply credit or write off" visible={openSheet === CREDIT_ACTION} onClose={close}>
                  <CreditActionForm action={action} payouts={sources} permissions={permissions} />
                </FinanceSheet>
              </>
            )}
          </QueryPanel>
        )}
      </QueryPanel>
    </>
  );
}

/**
 * `below` is drawn with an empty list as well, so the buttons do not vanish when there is no
 * credit.
 */
function CreditList({ credits, below }: { credits: readonly SupplierCredit[]; below: ReactNode }) {
  if (credits.length === 0) {
    return (
      <>
        <Note text="No supplier credit yet." />
        {below}
      </>
    );
  }
  // The source payout's id serves as the row id. This relies on there being one credit per payout,
  // as does picking a credit by that id in the return form.
  return <RecordRows records={credits.map((credit) => ({ ...credit, id: credit.sourcePayoutId }))} describe={describeCredit} below={below} />;
}

function describeCredit({ currency, ...credit }: SupplierCredit) {
  // Amounts are minor units in the credit's own currency, and what is left is read from the
  // record, not worked out here. A credit of 100000 with 60000 applied and 40000 remaining shows
  // 100000 as its value and 40000 as left, in the info tone; at 0 left the tone turns neutral.
  const money = (minor: number) => formatMinorCurrency(minor, currency);
  return {
    title: credit.supplier.name,
    meta: `Applied ${money(credit.appliedAmountMinor)} · returned ${money(credit.returnedAmountMinor)} · written off ${money(credit.writtenOffAmountMinor)}`,
    value: money(credit.amountMinor),
    status: `${money(credit.remainingAmountMinor)} left`,
    statusTone: credit.remainingAmountMinor > 0 ? ("info" as const) : ("neutral" as const),
  };
}
