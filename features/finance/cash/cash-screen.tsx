import { useState } from "react";
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { useBusinessApi } from "@/features/finance/kit/business-api";
import { BusinessApiUnavailable } from "@/features/finance/kit/business-api-unavailable";
import { useBusinessProfileInfo } from "@/features/finance/kit/business-profile-info";
import { FinanceSheet } from "@/features/finance/kit/finance-sheet";
import { QueryPanel } from "@/features/finance/kit/query-panel";
import { BetweenSessionChangeSheet } from "./between-session-change-sheet";
import { OpenSessionForm } from "./open-session-form";
import { SessionDetail } from "./session-detail";
import { type SessionFilter, SessionList, sessionsOf } from "./session-list";
import { useCashSessions } from "./use-cash-sessions";

type CashScreenProps = { context: FinanceSectionContext };

/** The gym's cash drawers. The sheets stand beside the list, so that a refusal stays in view while the list is read again. */
export function CashScreen({ context }: CashScreenProps) {
  const { businessId } = context;
  const api = useBusinessApi(businessId);
  const { currency, timezone } = useBusinessProfileInfo(businessId);
  const { query, known, readAgain } = useCashSessions(businessId);
  const [filter, setFilter] = useState<SessionFilter>("open");
  const [sheet, setSheet] = useState<"open-session" | "change" | null>(null);
  const [chosen, setChosen] = useState<{ id: string; under: SessionFilter } | null>(null);
  if (!api) return <BusinessApiUnavailable what="Cash sessions" />;

  // A session that closes while it is being looked at stays; choosing another filter hides it.
  const shown = (chosen?.under === filter ? known : sessionsOf(known, filter)).find(({ id }) => id === chosen?.id);
  const closeSheet = () => setSheet(null);
  const onChanged = () => {
    closeSheet();
    setChosen(null);
    readAgain();
  };
  return (
    <>
      <QueryPanel query={query} what="cash sessions" section="Finance">
        {({ sessions }) => (
          <SessionList
            sessions={sessions}
            filter={filter}
            onFilter={setFilter}
            sheet={sheet}
            onSheet={setSheet}
            onChoose={(id) => setChosen({ id, under: filter })}
          />
        )}
      </QueryPanel>
      <FinanceSheet title="Open a cash session" visible={sheet === "open-session"} onClose={closeSheet}>
        <OpenSessionForm context={context} currency={currency} onChanged={onChanged} onRefresh={readAgain} />
      </FinanceSheet>
      {sheet === "change" ? (
        <BetweenSessionChangeSheet context={context} sessions={known} onClose={closeSheet} onChanged={onChanged} onRefresh={readAgain} />
      ) : null}
      {shown ? (
        <SessionDetail
          key={shown.id}
          context={context}
          session={shown}
          timezone={timezone}
          onClose={() => setChosen(null)}
          onChanged={onChanged}
          onRefresh={readAgain}
        />
      ) : null}
    </>
  );
}
