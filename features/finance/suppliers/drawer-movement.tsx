import type { CashSession } from "@/features/finance/cash/cash-records";
import { movementChoices } from "@/features/finance/cash/movements/movement-rules";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { Choices } from "@/ui/forms/choices";
import { formatDayOf } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import type { Drawer } from "./use-drawer";
import type { MoneyDraft } from "./verified-money";

type DrawerMovementProps = { draft: MoneyDraft; change: (change: Partial<MoneyDraft>) => void; drawer: Drawer };

/** The movement of a drawer that the cash was: of the open one, or of an earlier day. */
export function DrawerMovement({ draft, change, drawer: { direction, branchId, sessions, movements } }: DrawerMovementProps) {
  return (
    <>
      <QueryPanel query={sessions} what="cash sessions" section="Finance">
        {(all) => {
          const offered = all.filter(({ branch }) => !branchId || branch.id === branchId);
          return (
            <>
              {offered.some(({ state }) => state === "open") ? null : <Note text="No open cash session for this branch." />}
              <Choices
                ground="panel"
                name="Cash session"
                sideways
                options={offered.map((session) => ({ value: session.id, label: nameOf(session) }))}
                selected={draft.cashSessionId}
                onSelect={(cashSessionId) => change({ cashSessionId })}
              />
            </>
          );
        }}
      </QueryPanel>
      {draft.cashSessionId ? (
        <QueryPanel query={movements} what="cash movements" section="Finance">
          {(all) => (
            <Choices
              ground="panel"
              name="Cash movement"
              empty={`No ${direction} movement to link yet.`}
              options={movementChoices(all)}
              selected={draft.cashMovementId}
              onSelect={(cashMovementId) => change({ cashMovementId })}
            />
          )}
        </QueryPanel>
      ) : null}
    </>
  );
}

function nameOf({ branch, currency, state, closing, openedAt }: CashSession): string {
  const drawer = `${branch.name} · ${currency}`;
  return state === "open" ? drawer : `${drawer} · closed ${formatDayOf(closing?.at ?? openedAt)}`;
}
