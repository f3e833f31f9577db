/*
 * Prepares the start of a handover for one session: it reads the staff, works out who hands over,
 * builds the options of both sides and submits the checked choice. A side that is null has not
 * been chosen yet.
 */
import type { CashHandover, CashSession } from "@/features/finance/cash/cash-records";
import { useCashStaff } from "@/features/finance/cash/use-cash-sessions";
import { type CashContext, useCashWrite } from "@/features/finance/cash/use-cash-write";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { useEntries } from "@/features/finance/kit/fields/use-entries";
import { ABSENT, cashHolderAssignmentId, checkHandoverStart, type HandoverSides, type NewHandover, outgoingSide, sideOptions } from "./handover-rules";

const NOBODY_YET: HandoverSides = { outgoing: null, incoming: null };

type StartHandover = { context: CashContext; session: CashSession; handovers: readonly CashHandover[]; host: FormHost };

export function useStartHandover({ context, session, handovers, host }: StartHandover) {
  const staff = useCashStaff(context.businessId);
  const { entries, change } = useEntries(NOBODY_YET);
  const starting = useCashWrite<NewHandover>({ context, command: "cash-handover-start", targetId: session.id, host }, (api, sides) =>
    api.handoverStart({ sessionId: session.id, ...sides }),
  );
  // Without staff data the holder is not found in the list, so the outgoing side is `ABSENT`
  // unless somebody was chosen.
  const people = staff.data ?? [];
  const outgoing = outgoingSide(entries, cashHolderAssignmentId(session, handovers), people);
  // Incoming options leave out the resolved `outgoing`, not just a chosen one. With "anu" as
  // holder and "binu" as colleague, only "binu" is offered before any choice.
  return {
    staffIsLoading: staff.status === "loading",
    outgoing: { selected: outgoing, options: [{ value: ABSENT, label: "Outgoing absent" }, ...sideOptions(people, entries.incoming)] },
    incoming: { selected: entries.incoming, options: sideOptions(people, outgoing) },
    choose: change,
    starting,
    // Submits the resolved outgoing side, so a preselected holder counts without being tapped.
    start: () => starting.submit(checkHandoverStart(outgoing, entries.incoming, session)),
  };
}
