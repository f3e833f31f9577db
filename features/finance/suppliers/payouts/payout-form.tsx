import { AttemptForm } from "@/features/finance/kit/attempt/attempt-form";
import { SendButton } from "@/features/finance/kit/attempt/send-button";
import { BranchField } from "@/features/finance/kit/fields/branch-field";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { moneyMethodLabel } from "@/features/finance/kit/money-words";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { SupplierChoice } from "@/features/finance/suppliers/supplier-choice";
import { categoryLabel } from "@/features/finance/suppliers/supplier-tables";
import { VerifiedMoneyFields } from "@/features/finance/suppliers/verified-money-fields";
import { Choices } from "@/ui/forms/choices";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";
import { drawersToPayFrom, movementsToLink } from "./payout-record";
import type { PayoutEntry } from "./use-payout";

export function PayoutForm({ entry }: { entry: PayoutEntry }) {
  const { draft, change, suppliers, billsOfSupplier, branches, currency, frame, record } = entry;
  const sum = { amount: draft.amount, currency, branch: branches.data?.find(({ id }) => id === draft.branchId)?.name };
  return (
    <AttemptForm action="Record payout" {...frame} button={<SendButton label="Record verified payout" sum={sum} onPress={record} />}>
      <Note text="Only a verified payout becomes spending." />
      <SupplierChoice suppliers={suppliers} selectedId={draft.supplierId} onSelect={(supplierId) => change({ supplierId })} />
      <BranchField branches={branches} selectedId={draft.branchId} onSelect={(branchId) => change({ branchId })} />
      {billsOfSupplier.length > 0 ? (
        <Choices
          ground="panel"
          name="Linked bill"
          sideways
          options={[
            { value: "", label: "No linked bill" },
            ...billsOfSupplier.map(({ id, category, effectiveAmountMinor, currency }) => ({
              value: id,
              label: `${categoryLabel(category)} · ${effectiveAmountMinor === null ? "amount unknown" : formatMinorCurrency(effectiveAmountMinor, currency)}`,
            })),
          ]}
          selected={draft.billId ?? ""}
          onSelect={(billId) => change({ billId: billId || null })}
        />
      ) : null}
      <VerifiedMoneyFields draft={draft} change={change} cash={<DrawerMovement entry={entry} />}>
        <FinanceField label="Verified payout amount (₹)" keyboard="decimal-pad" value={draft.amount} onChangeText={(amount) => change({ amount })} />
      </VerifiedMoneyFields>
    </AttemptForm>
  );
}

/** The outflow of an open drawer that the payout was. */
function DrawerMovement({ entry: { draft, change, sessions, movements } }: { entry: PayoutEntry }) {
  return (
    <>
      <QueryPanel query={sessions} what="cash sessions" section="Finance">
        {(all) => {
          const drawers = drawersToPayFrom(all, draft.branchId);
          if (drawers.length === 0) {
            return <Note text="No open cash session for this branch." />;
          }
          return (
            <Choices
              ground="panel"
              name="Cash session"
              options={drawers.map(({ id, branch, currency }) => ({ value: id, label: `${branch.name} · ${currency}` }))}
              selected={draft.cashSessionId}
              onSelect={(cashSessionId) => change({ cashSessionId })}
            />
          );
        }}
      </QueryPanel>
      {draft.cashSessionId ? (
        <QueryPanel query={movements} what="cash movements" section="Finance">
          {(all) => {
            const outflows = movementsToLink(all);
            if (outflows.length === 0) {
              return <Note text="No outflow movement to link yet." />;
            }
            return (
              <Choices
                ground="panel"
                name="Cash movement"
                options={outflows.map(({ id, kind, amountMinor, currency }) => ({
                  value: id,
                  label: `${moneyMethodLabel(kind)} · ${formatMinorCurrency(amountMinor, currency)}`,
                }))}
                selected={draft.cashMovementId}
                onSelect={(cashMovementId) => change({ cashMovementId })}
              />
            );
          }}
        </QueryPanel>
      ) : null}
    </>
  );
}
