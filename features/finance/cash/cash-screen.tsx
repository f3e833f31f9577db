import { useState } from "react";
import { BetweenSessionChangeSheet } from "@/features/finance/cash/changes/between-session-change-sheet";
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { useBusinessApi } from "@/features/finance/kit/business-api";
import { BusinessApiUnavailable } from "@/features/finance/kit/business-api-unavailable";
import { useBusinessProfileInfo } from "@/features/finance/kit/business-profile-info";
import { FinanceSheet } from "@/features/finance/kit/records/finance-sheet";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { useOpenRecord } from "@/features/finance/kit/records/use-open-record";
import type { CashSession } from "./cash-records";
import { OpenSessionForm } from "./open-session-form";
import { SessionDetail } from "./session-detail";
import { CHANGE, OPENING, type SessionFilter, SessionList, sessionsOf } from "./session-list";
import { useCashSessions } from "./use-cash-sessions";

type CashScreenProps = { context: FinanceSectionContext };

/** The gym's cash drawers. The sheets stand beside the list, so that a refusal stays in view while the list is read again. */
export function CashScreen({ context }: CashScreenProps) {
  const { businessId } = context;
  const api = useBusinessApi(businessId);
  const { currency, timezone } = useBusinessProfileInfo(businessId);
  const sheet = useOpenRecord<CashSession>();
  const { query, known } = useCashSessions(businessId, sheet);
  const [filter, setFilter] = useState<SessionFilter>("open");
  const [openedUnder, setOpenedUnder] = useState(filter);
  if (!api) return <BusinessApiUnavailable what="Cash sessions" />;

  // A session that closes while it is being looked at stays; choosing another filter hides it.
  const session = sheet.shown(openedUnder === filter ? known : sessionsOf(known, filter));
  return (
    <>
      <QueryPanel query={query} what="cash sessions" section="Finance">
        {({ sessions }) => (
          <SessionList
            sessions={sessions}
            timezone={timezone}
            filter={filter}
            onFilter={setFilter}
            openId={sheet.openId}
            onClose={sheet.close}
            onOpen={(id) => {
              sheet.open(id);
              setOpenedUnder(filter);
              // Colleagues may have changed the drawer since the list was read.
              query.reload();
            }}
          />
        )}
      </QueryPanel>
      <FinanceSheet title="Open a cash session" visible={sheet.openId === OPENING} onClose={sheet.close}>
        <OpenSessionForm context={context} currency={currency} {...sheet.hostOf(OPENING)} />
      </FinanceSheet>
      {sheet.openId === CHANGE ? (
        <BetweenSessionChangeSheet context={context} sessions={known} timezone={timezone} onClose={sheet.close} {...sheet.hostOf(CHANGE)} />
      ) : null}
      {session ? (
        <SessionDetail key={session.id} context={context} session={session} timezone={timezone} onClose={sheet.close} {...sheet.hostOf(session.id)} />
      ) : null}
    </>
  );
}
