/*
 * Shows one cash session in a sheet: the expected cash on top, then chips that switch between its
 * parts, then the chosen part. It starts from the session as the list knows it and moves to the
 * session's own records once they are read. The last records read are kept, so the tabs stay
 * usable when a later read fails. Which tab is open is local state, and the form host is passed
 * through to the tab.
 */
import { useState } from "react";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { Figure, FigureGrid } from "@/features/finance/kit/figures/figure";
import { statusLabel } from "@/features/finance/kit/money-words";
import { FinanceSheet } from "@/features/finance/kit/records/finance-sheet";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { ChipScroller } from "@/ui/forms/chip-rows";
import { OptionChip } from "@/ui/forms/option-chip";
import { useLastKnown } from "@/ui/loading/last-known";
import { formatDateTime } from "@/ui/text/display-dates";
import type { CashSession } from "./cash-records";
import { ExpectedNote, expectedCash } from "./session-list";
import { SessionTab, type SessionTabId } from "./session-tab";
import { useSessionDetail } from "./use-cash-sessions";
import type { CashContext } from "./use-cash-write";

/**
 * The type check makes sure that each value is a known tab, but it does not demand that all known
 * tabs are listed.
 */
const TABS = [
  { value: "movements", label: "Movements" },
  { value: "counts", label: "Counts" },
  { value: "handover", label: "Handover" },
  { value: "deposits", label: "Deposits" },
] as const satisfies readonly { value: SessionTabId; label: string }[];

type SessionDetailProps = FormHost & {
  /**
   * Its business id decides where the detail is read from, and the tab gets the same context for
   * its own work.
   */
  context: CashContext;
  /** What the list says of it, until its own records are read. */
  listed: CashSession;
  onClose: () => void;
};

/**
 * The listed session supplies the id for the read as well as the first figures, so the heading and
 * the expected cash can be drawn before the detail arrives.
 */
export function SessionDetail({ context, listed, onClose, ...host }: SessionDetailProps) {
  const query = useSessionDetail(context.businessId, listed.id);
  // The forms and what they were refused for outlive a read that fails.
  const detail = useLastKnown(query.data, true);
  // Kept above the tab's content, so the choice survives each new read of the detail.
  const [tab, setTab] = useState<SessionTabId>("movements");
  // One answer for all of the sheet, or the figure would be that of another moment than the movements below it.
  const { branch, state, activeCount, expected, currency, openedAt } = detail?.session ?? listed;
  // The query panel is left out only while a read runs with records already on hand, which avoids
  // a loading state above content that is still shown. Without records it stands alone, and after
  // a failed read it stands above the old ones. Its own content is empty because the tab is drawn
  // separately from the kept detail.
  return (
    <FinanceSheet visible title={`${branch.name} · ${statusLabel(state)}`} onClose={onClose}>
      <FigureGrid>
        <Figure
          label="Expected in drawer"
          value={expectedCash(expected.amountMinor, currency)}
          meta={activeCount ? `${statusLabel(activeCount.purpose)} count in progress` : `Opened ${formatDateTime(openedAt)}`}
        />
      </FigureGrid>
      <ExpectedNote sessions={[{ expected }]} />
      <ChipScroller label="Parts of the session">
        {TABS.map(({ value, label }) => (
          <OptionChip key={value} label={label} selected={value === tab} onPress={() => setTab(value)} />
        ))}
      </ChipScroller>
      {detail && query.status === "loading" ? null : (
        <QueryPanel query={query} what="cash session" section="Finance">
          {() => null}
        </QueryPanel>
      )}
      {detail ? <SessionTab id={tab} context={context} detail={detail} host={host} /> : null}
    </FinanceSheet>
  );
}
