/*
 * Shows the opening balances of one business: totals on top, a row for each balance, and a sheet
 * to record a new one or look into one that exists. A single query feeds the totals, the rows and
 * the open detail, and the detail gets the query's amend function to work on that same result.
 * What is open is one shared piece of state, holding either a balance's id or NEW.
 */
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { Figure, FigureGrid } from "@/features/finance/kit/figures/figure";
import { FinanceSheet } from "@/features/finance/kit/records/finance-sheet";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { RecordRows } from "@/features/finance/kit/records/record-rows";
import { useOpenRecord } from "@/features/finance/kit/records/use-open-record";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { EmptyState } from "@/ui/blocks/state-panels";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { BalanceDetail } from "./balance-detail";
import { describeBalance, kindLabel, OPENING_INFO, type OpeningBalance } from "./opening-balance";
import { RecordForm } from "./record-form";

/** Stands for the sheet of the balance that is being recorded. */
const NEW = "new";

/** What was owed before the gym kept its books here. */
export function OpeningScreen({ context }: { context: FinanceSectionContext }) {
  const { businessId } = context;
  const record = useOpenRecord<OpeningBalance>();
  const balances = useOpeningBalances(businessId);
  // Empty until the first answer, so the rows can be drawn at once. The empty state sits inside
  // QueryPanel's render function, next to the totals it receives.
  const items = balances.data?.items ?? [];
  // Falsy while there is no data, and then no detail is mounted. The key on BalanceDetail makes
  // React build a new one for each balance, so state held for one is not carried into the next.
  const open = balances.data && record.shown(items);
  return (
    <>
      <ActionButton label="Record opening balance" onPress={() => record.open(NEW)} />
      <QueryPanel query={balances} what="opening balances" section="Finance">
        {({ totals }) => (
          <>
            {totals.length > 0 ? (
              <Panel title="Totals" info={OPENING_INFO}>
                <FigureGrid>
                  {totals.map(({ kind, currency, amountMinor, count }) => (
                    <Figure
                      key={`${kind} ${currency}`}
                      label={kindLabel(kind)}
                      value={formatMinorCurrency(amountMinor, currency)}
                      meta={`${count} ${count === 1 ? "record" : "records"} · ${currency}`}
                    />
                  ))}
                </FigureGrid>
              </Panel>
            ) : null}
            {items.length === 0 ? <EmptyState title="No opening balances" detail="Nothing recorded from before Tovrek yet." /> : null}
          </>
        )}
      </QueryPanel>
      <RecordRows records={items} describe={(balance) => ({ ...describeBalance(balance), onPress: () => record.open(balance.id) })} />
      <FinanceSheet title="Record an opening balance" visible={record.openId === NEW} onClose={record.close}>
        <RecordForm context={context} host={record.hostOf(NEW)} />
      </FinanceSheet>
      {open ? (
        <BalanceDetail key={open.id} context={context} balance={open} amend={balances.amend} onClose={record.close} host={record.hostOf(open.id)} />
      ) : null}
    </>
  );
}

/**
 * The business id is the query's only dependency. The refresh slot and the screen share one query
 * object, so both act on the same list.
 */
function useOpeningBalances(businessId: string) {
  const balances = useOnlineQuery(() => requireBusinessApi(businessId).openingBalances.list(), [businessId]);
  useScreenRefreshSlot(balances);
  return balances;
}
