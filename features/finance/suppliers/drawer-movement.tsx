/*
 * Lets the user link a cash payment to a movement in two steps: first the session, then a movement
 * within it. Both lists are queries of the drawer passed in, and both choices are written to the
 * money draft of the calling form.
 */
import { movementChoices } from "@/features/finance/cash/movements/movement-rules";
import { sessionChoices } from "@/features/finance/cash/session-choices";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { Choices } from "@/ui/forms/choices";
import { Note } from "@/ui/text/note";
import type { Drawer } from "./use-drawer";
import type { MoneyDraft } from "./verified-money";

/**
 * The change function takes a partial draft, so each choice below hands over only the field that
 * it sets.
 */
type DrawerMovementProps = { draft: MoneyDraft; change: (change: Partial<MoneyDraft>) => void; drawer: Drawer };

/** The movement of a drawer that the cash was: of the open one, or of an earlier day. */
export function DrawerMovement({ draft, change, drawer: { direction, branchId, sessions, movements } }: DrawerMovementProps) {
  // The movements are asked for only once the draft names a session; until then their panel is not
  // drawn at all.
  return (
    <>
      <QueryPanel query={sessions} what="cash sessions" section="Finance">
        {(all) => {
          // Without a branch, sessions of all branches are offered. With one, an open session
          // elsewhere does not count, so the note can appear although another branch has its
          // drawer open. Earlier sessions of the branch can be chosen all the same.
          const offered = all.filter(({ branch }) => !branchId || branch.id === branchId);
          return (
            <>
              {offered.some(({ state }) => state === "open") ? null : <Note text="No open cash session for this branch." />}
              <Choices
                ground="panel"
                name="Cash session"
                sideways
                options={sessionChoices(offered)}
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
