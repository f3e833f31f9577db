import { useDeferredValue } from "react";
import type { FormHost } from "@/features/finance/kit/attempt-form";
import { ListCard } from "@/features/finance/kit/list-card";
import type { CashSession, CashSessionDetail } from "./cash-records";
import { MovementRow } from "./movement-row";
import type { CashContext } from "./use-cash-write";

type MovementListProps = FormHost & { context: CashContext; session: CashSession; detail: CashSessionDetail };

/** More than fill the sheet. */
const FIRST_ROWS = 12;

export function MovementList({ context, session, detail: { movements, deposits }, ...host }: MovementListProps) {
  // The sheet opens with the first rows; the others follow without holding it up.
  const rows = useDeferredValue(movements, movements.slice(0, FIRST_ROWS));
  return (
    <ListCard>
      {rows.map((movement) => (
        <MovementRow
          key={movement.id}
          context={context}
          movement={movement}
          permissions={session.permissions}
          deposit={deposits.find(({ removalMovementId }) => removalMovementId === movement.id)}
          {...host}
        />
      ))}
    </ListCard>
  );
}
