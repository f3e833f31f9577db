import { useDeferredValue } from "react";
import { ListCard } from "@/features/finance/kit/list-card";
import { statusLabel, statusTone } from "@/features/finance/kit/money-words";
import { RecordRow } from "@/features/finance/kit/record-row";
import { Panel } from "@/ui/blocks/panel";
import { FilterRow } from "@/ui/forms/chip-rows";
import { Choices } from "@/ui/forms/choices";
import { OptionChip } from "@/ui/forms/option-chip";
import { formatDay } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { ThemedText } from "@/ui/text/themed-text";
import { betweenSessionChangeCandidates } from "./between-session-changes";
import type { CashSession } from "./cash-records";

export type SessionFilter = "open" | "all";
export type CashSheet = "open-session" | "change";

const FILTERS = [
  { value: "open", label: "Open sessions" },
  { value: "all", label: "All sessions" },
] as const;

export function sessionsOf(sessions: readonly CashSession[], filter: SessionFilter): readonly CashSession[] {
  return filter === "all" ? sessions : sessions.filter(({ state }) => state === "open");
}

type SessionListProps = {
  sessions: readonly CashSession[];
  filter: SessionFilter;
  onFilter: (filter: SessionFilter) => void;
  sheet: CashSheet | null;
  onSheet: (sheet: CashSheet | null) => void;
  onChoose: (sessionId: string) => void;
};

export function SessionList({ sessions, filter, onFilter, sheet, onSheet, onChoose }: SessionListProps) {
  // The chip answers at once; a hundred rows follow.
  const rows = useDeferredValue(sessionsOf(sessions, filter));
  const sheetChip = (asked: CashSheet, label: string) => (
    <OptionChip label={label} selected={sheet === asked} onPress={() => onSheet(sheet === asked ? null : asked)} />
  );
  return (
    <>
      <FilterRow>
        <Choices name="Cash sessions shown" options={FILTERS} selected={filter} onSelect={onFilter} />
        {sessions.some(({ permissions }) => permissions.manage) ? sheetChip("open-session", "Open session") : null}
        {betweenSessionChangeCandidates(sessions).length > 0 ? sheetChip("change", "Between-session change") : null}
      </FilterRow>
      {rows.length === 0 ? (
        <Panel title="No cash sessions">
          <ThemedText kind="label" tone="muted">
            No sessions match this filter.
          </ThemedText>
        </Panel>
      ) : (
        <ListCard>
          {rows.map((session) => (
            <SessionRow key={session.id} session={session} onPress={() => onChoose(session.id)} />
          ))}
        </ListCard>
      )}
    </>
  );
}

function SessionRow({ session: { branch, currency, state, openedAt, activeCount, expected }, onPress }: { session: CashSession; onPress: () => void }) {
  return (
    <RecordRow
      title={branch.name}
      meta={`${currency} · opened ${formatDay(openedAt)}${activeCount ? " · count in progress" : ""}`}
      value={expectedCash(expected.amountMinor, currency)}
      status={statusLabel(state)}
      statusTone={statusTone(state)}
      onPress={onPress}
    />
  );
}

export function expectedCash(amountMinor: number | null, currency: string): string {
  return amountMinor === null ? "Unknown" : formatMinorCurrency(amountMinor, currency);
}
