import { useState } from "react";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { useBusinessApi } from "@/features/finance/kit/business-api";
import { BusinessApiUnavailable } from "@/features/finance/kit/business-api-unavailable";
import { Figure, FigureGrid } from "@/features/finance/kit/figures/figure";
import { statusLabel } from "@/features/finance/kit/money-words";
import { FinanceSheet } from "@/features/finance/kit/records/finance-sheet";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { ChipScroller } from "@/ui/forms/chip-rows";
import { OptionChip } from "@/ui/forms/option-chip";
import { formatDateTime } from "@/ui/text/display-dates";
import type { CashSession } from "./cash-records";
import { expectedCash } from "./session-list";
import { SessionTab, type SessionTabId } from "./session-tab";
import { useSessionDetail } from "./use-cash-sessions";
import type { CashContext } from "./use-cash-write";

const TABS = [
  { value: "movements", label: "Movements" },
  { value: "counts", label: "Counts" },
  { value: "handover", label: "Handover" },
  { value: "deposits", label: "Deposits" },
] as const satisfies readonly { value: SessionTabId; label: string }[];

type SessionDetailProps = Pick<FormHost, "onChanged"> & {
  context: CashContext;
  /** From the list: title, figure, rights and state follow it. */
  session: CashSession;
  timezone: string | null;
  onClose: () => void;
};

export function SessionDetail({ context, session, timezone, onClose, onChanged }: SessionDetailProps) {
  const api = useBusinessApi(context.businessId);
  const { query, known } = useSessionDetail(context.businessId, session.id);
  const [tab, setTab] = useState<SessionTabId>("movements");
  const { branch, state, activeCount, expected, currency, openedAt } = session;
  return (
    <FinanceSheet visible title={`${branch.name} · ${statusLabel(state)}`} onClose={onClose}>
      {api ? (
        <>
          <FigureGrid>
            <Figure
              label="Expected in drawer"
              value={expectedCash(expected.amountMinor, currency)}
              meta={activeCount ? `${statusLabel(activeCount.purpose)} count in progress` : `Opened ${formatDateTime(openedAt, timezone)}`}
            />
          </FigureGrid>
          <ChipScroller label="Parts of the session">
            {TABS.map(({ value, label }) => (
              <OptionChip key={value} label={label} selected={value === tab} onPress={() => setTab(value)} />
            ))}
          </ChipScroller>
          {known && query.status === "loading" ? null : (
            <QueryPanel query={query} what="cash session" section="Finance">
              {() => null}
            </QueryPanel>
          )}
          {known ? <SessionTab id={tab} context={context} session={session} detail={known} timezone={timezone} host={{ onChanged }} /> : null}
        </>
      ) : (
        <BusinessApiUnavailable what="Cash session" />
      )}
    </FinanceSheet>
  );
}
