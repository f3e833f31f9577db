/*
 * Draws the cash movements of a session as rows in one card. The rows come from the detail's
 * movements, cut to what useFirstRows hands back. Each row also gets the session's permissions and
 * the deposit whose removal it is, if one refers to it.
 */
import type { FormHost } from "@/features/finance/kit/attempt-form";
import { ListCard } from "@/features/finance/kit/list-card";
import type { CashSession, CashSessionDetail } from "./cash-records";
import { MovementRow } from "./movement-row";
import type { CashContext } from "./use-cash-write";
import { useFirstRows } from "./use-first-rows";

type MovementListProps = FormHost & { context: CashContext; session: CashSession; detail: CashSessionDetail };

/**
 * What is left of the props after the named ones is the form host, and it goes on to each row
 * unchanged.
 */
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
