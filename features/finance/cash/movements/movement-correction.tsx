/*
 * Shows the sheet in which one recorded cash movement is corrected as a recording error. The hook
 * keeps the typed reason and submits the write, whose state is spread into the form. Whether the
 * sheet is visible belongs to the caller, who passes the sheet in.
 */
import type { CashMovement } from "@/features/finance/cash/cash-records";
import type { CashContext } from "@/features/finance/cash/use-cash-write";
import { AttemptForm, type FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { SendButton } from "@/features/finance/kit/attempt/send-button";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { FinanceSheet } from "@/features/finance/kit/records/finance-sheet";
import type { useInnerSheet } from "@/ui/sheets/inner-sheet";
import { Note } from "@/ui/text/note";
import { useMovementCorrection } from "./use-movement-correction";

type MovementCorrectionProps = FormHost & { context: CashContext; movement: CashMovement; branch: string; sheet: ReturnType<typeof useInnerSheet> };

export function MovementCorrection({ context, movement, branch, sheet, onChanged, ...others }: MovementCorrectionProps) {
  // The caller's onChanged is handed to closeThen instead of going to the write as it is. Without
  // that step nothing here but the user's own closing would shut the sheet.
  const host = { ...others, onChanged: () => sheet.closeThen(onChanged) };
  const { reason, setReason, correction, record } = useMovementCorrection({ context, movement, host });
  const { amountMinor, currency } = movement;
  // Unlike the recording form, which gives its button typed text, this passes the stored number in
  // minor units.
  const sum = { amount: amountMinor, currency, branch };
  return (
    <FinanceSheet title="Correct cash movement" visible={sheet.visible} onClose={sheet.close} onClosed={sheet.onClosed}>
      <AttemptForm {...correction} action="Correction" button={<SendButton label="Record correction" sum={sum} onPress={record} />}>
        <Note kind="caption" text="Keeps the movement; adds an audited correction." />
        <FinanceField label="Correction reason" maxLength={500} value={reason} onChangeText={setReason} />
      </AttemptForm>
    </FinanceSheet>
  );
}
