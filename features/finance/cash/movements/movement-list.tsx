/*
 * Lists the movements of a session and opens the correction sheet for the one that is picked. Each
 * row gets a callback only if the rules allow its correction. Picking a row stores that movement
 * and opens a single shared sheet, which is drawn outside the list.
 */
import { useState } from "react";
import type { CashMovement, CashSessionDetail } from "@/features/finance/cash/cash-records";
import type { CashContext } from "@/features/finance/cash/use-cash-write";
import { useFirstRows } from "@/features/finance/cash/use-first-rows";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { ListCard } from "@/features/finance/kit/records/list-card";
import { useInnerSheet } from "@/ui/sheets/inner-sheet";
import { MovementCorrection } from "./movement-correction";
import { MovementRow } from "./movement-row";
import { canCorrectMovement } from "./movement-rules";

type MovementListProps = FormHost & { context: CashContext; detail: CashSessionDetail };

export function MovementList({ context, detail: { session, movements, deposits }, ...host }: MovementListProps) {
  const rows = useFirstRows(movements);
  // Holds the movement as it was when pressed and is not reset on closing. Picking the same one
  // again therefore finds the same form with its typed reason, while another id changes the key
  // below and starts an empty one.
  const [mistaken, setMistaken] = useState<CashMovement | null>(null);
  const sheet = useInnerSheet();
  // The movement is set together with the opening, because the correction is not rendered at all
  // while this state is null.
  const correct = (movement: CashMovement) => {
    setMistaken(movement);
    sheet.open();
  };
  return (
    <>
      <ListCard>
        {rows.map((movement) => {
          const deposit = deposits.find(({ removalMovementId }) => removalMovementId === movement.id);
          // The deposit matters for a removal: a verification of it that still stands forbids the
          // correction. For a movement that no deposit refers to it is undefined, which forbids
          // nothing.
          const mayCorrect = canCorrectMovement(movement, session.permissions, deposit);
          return <MovementRow key={movement.id} movement={movement} onCorrect={mayCorrect ? () => correct(movement) : undefined} />;
        })}
      </ListCard>
      {/* Beside the rows, so that it keeps the typed reason and a refusal although the movement may no longer be corrected. */}
      {mistaken ? <MovementCorrection key={mistaken.id} context={context} movement={mistaken} branch={session.branch.name} sheet={sheet} {...host} /> : null}
    </>
  );
}
