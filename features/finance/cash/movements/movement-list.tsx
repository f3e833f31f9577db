import type { CashSession, CashSessionDetail } from "@/features/finance/cash/cash-records";
import type { CashContext } from "@/features/finance/cash/use-cash-write";
import { useFirstRows } from "@/features/finance/cash/use-first-rows";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { ListCard } from "@/features/finance/kit/records/list-card";
import { MovementRow } from "./movement-row";

type MovementListProps = FormHost & { context: CashContext; session: CashSession; detail: CashSessionDetail };

export function MovementList({ context, session, detail: { movements, deposits }, ...host }: MovementListProps) {
  const rows = useFirstRows(movements);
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
