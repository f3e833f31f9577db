/*
 * Shows the cash sessions of a business and, over them, one sheet at a time: the opening form, a
 * between-session change or the details of a session. A single openId decides which, holding
 * OPENING, CHANGE or the id of a session. The list draws on the query itself, the change and
 * detail sheets on the last known sessions, and each form gets its host from the same sheet state.
 */
import { useState } from "react";
import { BetweenSessionChangeSheet } from "@/features/finance/cash/changes/between-session-change-sheet";
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { useBusinessCurrency } from "@/features/finance/kit/business-profile-info";
import { holdsCapability } from "@/features/finance/kit/finance-capabilities";
import { FinanceSheet } from "@/features/finance/kit/records/finance-sheet";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { useOpenRecord } from "@/features/finance/kit/records/use-open-record";
import { useLastKnown } from "@/ui/loading/last-known";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";
import type { CashSession } from "./cash-records";
import { OpenSessionForm } from "./open-session-form";
import { SessionDetail } from "./session-detail";
import { CHANGE, OPENING, type SessionFilter, SessionList } from "./session-list";
import { useCashSessions } from "./use-cash-sessions";

type CashScreenProps = { context: FinanceSectionContext };

/** The gym's cash drawers. The sheets stand beside the list: a form and what it was refused for outlive a read that fails. */
export function CashScreen({ context }: CashScreenProps) {
  // The role is asked along with the grants, because an owner can hold a right without any grant.
  const { businessId, role, grants } = context;
  const currency = useBusinessCurrency(businessId);
  const sheet = useOpenRecord<CashSession>();
  const query = useCashSessions(businessId);
  useScreenRefreshSlot(query);
  // Empty until a list has arrived. The change and detail sheets read this and not the panel's
  // data, so they do not hang on the state of the latest read.
  const known = useLastKnown(query.data, sheet.openId !== null)?.sessions ?? [];
  // Kept out here and not in the list, so the choice survives when the panel takes the list away.
  const [filter, setFilter] = useState<SessionFilter>("open");

  // The id is also the key of the detail sheet: another session mounts a new sheet, and nothing
  // typed for the last one carries over.
  const session = sheet.shown(known);
  return (
    <>
      <QueryPanel query={query} what="cash sessions" section="Finance">
        {({ sessions }) => (
          <SessionList
            sessions={sessions}
            mayOpen={holdsCapability(role, grants, "finance.cash_session.manage")}
            filter={filter}
            onFilter={setFilter}
            openId={sheet.openId}
            onClose={sheet.close}
            onOpen={(id) => {
              // Opened before the reload, so the sheet starts from the listed record and does not
              // wait for the server.
              sheet.open(id);
              // Colleagues may have changed the drawer since the list was read.
              query.reload();
            }}
          />
        )}
      </QueryPanel>
      <FinanceSheet title="Open a cash session" visible={sheet.openId === OPENING} onClose={sheet.close}>
        <OpenSessionForm context={context} currency={currency} {...sheet.hostOf(OPENING)} />
      </FinanceSheet>
      {sheet.openId === CHANGE ? <BetweenSessionChangeSheet context={context} sessions={known} onClose={sheet.close} {...sheet.hostOf(CHANGE)} /> : null}
      {session ? <SessionDetail key={session.id} context={context} listed={session} onClose={sheet.close} {...sheet.hostOf(session.id)} /> : null}
    </>
  );
}
