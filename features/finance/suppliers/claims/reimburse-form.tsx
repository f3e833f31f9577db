import { useState } from "react";
import { AttemptForm } from "@/features/finance/kit/attempt/attempt-form";
import { SendButton } from "@/features/finance/kit/attempt/send-button";
import type { ExpenseClaim } from "@/features/finance/suppliers/supplier-records";
import { useSupplierWrite } from "@/features/finance/suppliers/use-supplier-write";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { PaidBackFields } from "@/features/finance/suppliers/verified-money-fields";
import { Choices } from "@/ui/forms/choices";
import { formatDay } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { ThemedText } from "@/ui/text/themed-text";
import { type ClaimReimbursementPayload, claimsToReimburse, NEW_REIMBURSEMENT, prepareReimbursement, type ReimbursementDraft } from "./reimbursement";

/** The sheet that holds the form. */
export const REIMBURSE = "reimburse-claim";

/** Pays staff back what they spent for the gym. */
export function ReimburseForm({ section, claims }: { section: SupplierSection; claims: readonly ExpenseClaim[] }) {
  const [draft, setDraft] = useState(NEW_REIMBURSEMENT);
  const change = (part: Partial<ReimbursementDraft>) => setDraft((held) => ({ ...held, ...part }));
  const { frame, submit } = useSupplierWrite<ClaimReimbursementPayload>({
    context: section.context,
    command: "supplier-reimburse",
    host: section.hostOf(REIMBURSE),
    send: (api, body) => api.claims.reimburse(body),
  });
  const owed = claimsToReimburse(claims);
  const chosen = claims.find(({ id }) => id === draft.claimId);
  const record = () => submit(prepareReimbursement(draft, { claims, timeZone: section.timeZone }));
  return (
    <AttemptForm action="Reimburse" {...frame} button={<SendButton label="Record reimbursement" onPress={record} />}>
      {owed.length === 0 ? (
        <ThemedText kind="label" tone="muted">
          No open expense claims to reimburse.
        </ThemedText>
      ) : (
        <Choices
          name="Expense claim"
          options={owed.map(({ id, outstandingAmountMinor, currency, incurredOn }) => ({
            value: id,
            label: `${formatMinorCurrency(outstandingAmountMinor, currency)} · ${formatDay(incurredOn)}`,
          }))}
          selected={draft.claimId}
          onSelect={(claimId) => change({ claimId })}
        />
      )}
      <PaidBackFields
        draft={draft}
        change={change}
        amountLabel="Reimbursement amount"
        currency={chosen?.currency}
        movement={{ label: "Drawer outflow movement id", hint: "The existing drawer outflow this reimbursement links to." }}
      />
    </AttemptForm>
  );
}
