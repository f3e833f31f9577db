/*
 * Draws the drawer's sessions as a filtered list of rows, with chips above it that open the sheets
 * for a new session or a change between sessions. The parent owns both the filter and the open
 * sheet: presses go out through `onFilter`, `onOpen` and `onClose`, and come back as new props.
 * Rows and chips share one id channel, which carries either a session's id or one of the two
 * constants. The note on left-out collections and the wording of an expected amount are exported,
 * so they can serve outside the list as well.
 */
import { useDeferredValue } from "react";
import { StyleSheet, View } from "react-native";
import { betweenSessionChangeCandidates } from "@/features/finance/cash/changes/between-session-changes";
import { statusLabel, statusTone } from "@/features/finance/kit/money-words";
import { ListCard } from "@/features/finance/kit/records/list-card";
import { RecordRow } from "@/features/finance/kit/records/record-row";
import { Panel } from "@/ui/blocks/panel";
import { WrapRow } from "@/ui/blocks/wrap-row";
import { Choices } from "@/ui/forms/choices";
import { OptionChip } from "@/ui/forms/option-chip";
import { formatDayOf } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";
import type { CashSession } from "./cash-records";

export type SessionFilter = "open" | "all";

/** Stand for the sheets that belong to no session of the list. */
export const OPENING = "open-session";
/**
 * Travels through the same `openId` and `onOpen` as session ids do, so neither constant may ever
 * equal the id of a real session.
 */
export const CHANGE = "change";

/**
 * `as const` keeps the values literal, which lets `onFilter` receive a `SessionFilter` and not
 * just a string. A further filter needs its own branch in `SessionList` too: there, whatever is
 * not "all" shows open sessions only.
 */
const FILTERS = [
  { value: "open", label: "Open sessions" },
  { value: "all", label: "All sessions" },
] as const;

type SessionListProps = {
  sessions: readonly CashSession[];
  /** Whoever may work the drawer of a branch opens its first session too. */
  mayOpen: boolean;
  filter: SessionFilter;
  onFilter: (filter: SessionFilter) => void;
  /** A session, `OPENING` or `CHANGE`. */
  openId: string | null;
  onOpen: (id: string) => void;
  onClose: () => void;
};

export function SessionList({ sessions, mayOpen, filter, onFilter, openId, onOpen, onClose }: SessionListProps) {
  // The chip answers at once; a hundred rows follow.
  const rows = useDeferredValue(filter === "all" ? sessions : sessions.filter(({ state }) => state === "open"));
  // Asks about all sessions, not the filtered rows, so switching the filter never makes the chip
  // come or go.
  const mayChange = betweenSessionChangeCandidates(sessions).length > 0;
  // Each chip is a toggle: pressed while its own sheet is open it closes that sheet, otherwise it
  // asks for it. As there is a single `openId`, the two chips are never selected together.
  const sheetChip = (id: string, label: string) => (
    <View style={styles.chip}>
      <OptionChip adds role="checkbox" label={label} selected={openId === id} onPress={() => (openId === id ? onClose() : onOpen(id))} />
    </View>
  );
  return (
    <>
      <Choices name="Cash sessions shown" options={FILTERS} selected={filter} onSelect={onFilter} />
      {mayOpen || mayChange ? (
        <WrapRow>
          {mayOpen ? sheetChip(OPENING, "Open session") : null}
          {mayChange ? sheetChip(CHANGE, "Between-session change") : null}
        </WrapRow>
      ) : null}
      {rows.length === 0 ? (
        <Panel title="No cash sessions">
          <Note text="No sessions match this filter." />
        </Panel>
      ) : (
        <>
          <ExpectedNote sessions={rows} />
          <ListCard>
            {rows.map((session) => (
              <SessionRow key={session.id} session={session} onPress={() => onOpen(session.id)} />
            ))}
          </ListCard>
        </>
      )}
    </>
  );
}

type SessionRowProps = { session: CashSession; onPress: () => void };

function SessionRow({ session: { branch, currency, state, openedAt, activeCount, expected }, onPress }: SessionRowProps) {
  return (
    <RecordRow
      title={branch.name}
      meta={`${currency} · opened ${formatDayOf(openedAt)}${activeCount ? " · count in progress" : ""}`}
      value={expectedCash(expected.amountMinor, currency)}
      status={statusLabel(state)}
      statusTone={statusTone(state)}
      onPress={onPress}
    />
  );
}

/** Whoever counts the drawer would else look for money that was never in the amount. */
export function ExpectedNote({ sessions }: { sessions: readonly Pick<CashSession, "expected">[] }) {
  // One session that leaves collections out is enough for the note to stand over the whole list.
  // An empty list gives no note.
  const leavesOut = sessions.some(({ expected }) => expected.excludesMemberCollections);
  return leavesOut ? <Note kind="caption" text="Drawer amounts leave out what members pay in cash." /> : null;
}

/**
 * Null and zero differ: null means the amount is not known and reads "Unknown", while 0 is
 * formatted like any other amount.
 */
export function expectedCash(amountMinor: number | null, currency: string): string {
  return amountMinor === null ? "Unknown" : formatMinorCurrency(amountMinor, currency);
}

const styles = StyleSheet.create({
  // A long label takes several lines.
  chip: { maxWidth: "100%" },
});
