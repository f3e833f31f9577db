/*
 * Picks the content of one tab in a session's sheet: movements, counts, handovers or deposits. The
 * records of all four come from the one `detail`, and the rights are derived once from the
 * session's permissions before a tab is chosen. `context` and `host` are passed on unchanged to
 * the lists, forms and cards.
 */
import type { ComponentProps } from "react";
import { DepositCard } from "@/features/finance/cash/deposits/deposit-card";
import { HandoverCard } from "@/features/finance/cash/handovers/handover-card";
import { HandoverStart } from "@/features/finance/cash/handovers/handover-start";
import { MovementForm } from "@/features/finance/cash/movements/movement-form";
import { MovementList } from "@/features/finance/cash/movements/movement-list";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { sessionCashAuthority } from "@/features/finance/kit/finance-capabilities";
import { Note } from "@/ui/text/note";
import type { CashHandover, CashSessionDetail } from "./cash-records";
import { CountsTab } from "./counts-tab";
import type { CashContext } from "./use-cash-write";
import { useFirstRows } from "./use-first-rows";

export type SessionTabId = "movements" | "counts" | "handover" | "deposits";

type SessionTabProps = {
  id: SessionTabId;
  context: CashContext;
  detail: CashSessionDetail;
  host: FormHost;
};

/** What the chosen tab shows, by the rights that the server gives the caller in this session. */
export function SessionTab({ id, context, detail, host }: SessionTabProps) {
  const { session, counts, movements, handovers, deposits } = detail;
  const { canManage, canRecordExpense, canVerify } = sessionCashAuthority(session.permissions);
  // There is no default, because the cases cover every `SessionTabId`. A new id needs a case of
  // its own, or its tab stays blank.
  switch (id) {
    case "movements":
      // List and form are decided separately: a caller with neither right still reads the
      // movements, and one with either right gets the form even under the empty note.
      return (
        <>
          {movements.length === 0 ? <Note text="No movements recorded." /> : <MovementList context={context} detail={detail} {...host} />}
          {canManage || canRecordExpense ? <MovementForm context={context} session={session} movements={movements} {...host} /> : null}
        </>
      );
    case "counts":
      return <CountsTab context={context} session={session} counts={counts} {...host} />;
    case "handover":
      return (
        <>
          <HandoverStart context={context} session={session} handovers={handovers} {...host} />
          {handovers.length === 0 ? <Note text="No handovers yet." /> : null}
          <HandoverList context={context} handovers={handovers} session={session} {...host} />
        </>
      );
    case "deposits":
      if (deposits.length === 0) return <Note text="No deposit removals in this session." />;
      // `canVerify` holds for the whole session, but `canDecide` is read from each deposit, so two
      // cards side by side may offer different actions.
      return deposits.map((deposit) => (
        <DepositCard
          key={deposit.removalMovementId}
          context={context}
          session={session}
          deposit={deposit}
          canVerify={canVerify}
          canDecide={deposit.canResolveDiscrepancy}
          {...host}
        />
      ));
  }
}

/**
 * A component of its own because `useFirstRows` is a hook and may not be called inside one case of
 * the switch. With 30 handovers it first draws 12 cards and then all 30. Everything but the
 * handover itself is the same for each card.
 */
function HandoverList({ handovers, ...card }: Omit<ComponentProps<typeof HandoverCard>, "handover"> & { handovers: readonly CashHandover[] }) {
  return useFirstRows(handovers).map((handover) => <HandoverCard key={handover.id} handover={handover} {...card} />);
}
