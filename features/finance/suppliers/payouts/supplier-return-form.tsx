import { useState } from "react";
import { AttemptForm } from "@/features/finance/kit/attempt/attempt-form";
import { SendButton } from "@/features/finance/kit/attempt/send-button";
import type { SupplierCredit, SupplierPayout } from "@/features/finance/suppliers/supplier-records";
import { useSupplierWrite } from "@/features/finance/suppliers/use-supplier-write";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { PaidBackFields } from "@/features/finance/suppliers/verified-money-fields";
import { Choices } from "@/ui/forms/choices";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { ThemedText } from "@/ui/text/themed-text";
import { NEW_RETURN, prepareReturn, type ReturnDraft, returnableCredits, type SupplierReturnPayload } from "./credit-return";

/** The sheet that holds the form. */
export const VERIFY_RETURN = "verify-return";

type SupplierReturnFormProps = { section: SupplierSection; credits: readonly SupplierCredit[]; payouts: readonly SupplierPayout[] };

/** Money that a supplier has given back. */
export function SupplierReturnForm({ section, credits, payouts }: SupplierReturnFormProps) {
  const [draft, setDraft] = useState(NEW_RETURN);
  const change = (part: Partial<ReturnDraft>) => setDraft((held) => ({ ...held, ...part }));
  const { frame, submit } = useSupplierWrite<SupplierReturnPayload>({
    context: section.context,
    command: "supplier-return",
    host: section.hostOf(VERIFY_RETURN),
    send: (api, body) => api.credits.verifyReturn(body),
  });
  const returnable = returnableCredits(credits);
  const credit = returnable.find(({ sourcePayoutId }) => sourcePayoutId === draft.sourcePayoutId);
  const payout = payouts.find(({ payoutId }) => payoutId === credit?.sourcePayoutId);
  const verify = () => submit(prepareReturn(draft, { credit, payout, timeZone: section.timeZone }));
  return (
    <AttemptForm action="Verify return" {...frame} button={<SendButton label="Verify return" disabled={returnable.length === 0} onPress={verify} />}>
      <ThemedText kind="label" tone="muted">
        Only an independently verified return closes credit.
      </ThemedText>
      {returnable.length === 0 ? (
        <ThemedText kind="label" tone="muted">
          No supplier credit with a remaining balance to return.
        </ThemedText>
      ) : (
        <Choices
          name="Supplier credit"
          options={returnable.map(({ sourcePayoutId, supplier, remainingAmountMinor, currency }) => ({
            value: sourcePayoutId,
            label: `${supplier.name} · ${formatMinorCurrency(remainingAmountMinor, currency)}`,
          }))}
          selected={draft.sourcePayoutId}
          onSelect={(sourcePayoutId) => change({ sourcePayoutId })}
        />
      )}
      <ThemedText kind="label" tone="muted">
        Receiving branch is the source payout’s own branch.
      </ThemedText>
      <PaidBackFields
        draft={draft}
        change={change}
        amountLabel="Return amount"
        currency={credit?.currency}
        movement={{ label: "Receiving cash-session movement id", hint: "The one existing receiving cash-session movement this return links to." }}
      />
    </AttemptForm>
  );
}
