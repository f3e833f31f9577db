/*
 * Shows one opening balance in a sheet: its facts, then its corrections if there are any, then the
 * form that adds another. All of it comes from the `balance` inside the props, which are handed on
 * whole to the form. The amount at the top is the effective one, so it already reflects the
 * corrections listed below it.
 */
import { statusLabel } from "@/features/finance/kit/money-words";
import { FinanceSheet } from "@/features/finance/kit/records/finance-sheet";
import { ListCard } from "@/features/finance/kit/records/list-card";
import { RecordRow } from "@/features/finance/kit/records/record-row";
import { formatDay, formatDayOf } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { CorrectForm } from "./correct-form";
import { kindLabel } from "./opening-balance";
import type { BalanceCorrecting } from "./use-correct-balance";

type BalanceDetailProps = BalanceCorrecting & { onClose: () => void };

/**
 * `onClose` is taken out for the sheet; everything else is what the form needs.
 */
export function BalanceDetail({ onClose, ...correcting }: BalanceDetailProps) {
  const { kind, party, branch, reference, cutoverDate, currency, corrections, effectiveAmountMinor } = correcting.balance;
  // Every amount in the sheet, corrections included, is in the currency of the balance.
  const money = (minor: number) => formatMinorCurrency(minor, currency);
  // A correction without an amount is titled "Voided" and shows no figure. Its version is the key,
  // so versions must be unique within one balance.
  return (
    <FinanceSheet visible title={kindLabel(kind)} onClose={onClose}>
      <ListCard>
        <RecordRow title={party.type === "member" ? `${party.name} (${party.memberNumber})` : party.name} value={money(effectiveAmountMinor)} />
        <RecordRow title="Branch" meta={branch.name} />
        <RecordRow title="Cutover" meta={reference} value={formatDay(cutoverDate)} />
      </ListCard>
      {corrections.length > 0 ? (
        <ListCard>
          {corrections.map(({ version, action, correctedAmountMinor, reason, createdAt }) => (
            <RecordRow
              key={version}
              title={correctedAmountMinor === null ? "Voided" : "Replaced"}
              meta={`${reason} · ${formatDayOf(createdAt)}`}
              value={correctedAmountMinor === null ? null : money(correctedAmountMinor)}
              status={statusLabel(action)}
              statusTone={action === "replace" ? "info" : "neutral"}
            />
          ))}
        </ListCard>
      ) : null}
      <CorrectForm {...correcting} />
    </FinanceSheet>
  );
}
