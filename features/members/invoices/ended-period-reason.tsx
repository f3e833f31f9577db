/*
 * Tells the owner that an ended period needs an exception reason, and opens the sheet in which it
 * is typed. The component holds no state of its own: the draft and the id of the period whose
 * sheet is open come from `invoicing`, and each change of the text goes back there through
 * `changeReason`. The draft therefore already stands in the shared state before "Save reason" is
 * pressed, and that button only closes the sheet.
 */
import type { LocalPeriod } from "@/data/local/readers";
import { ActionButton } from "@/ui/blocks/action-button";
import { ActionPair } from "@/ui/blocks/action-pair";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { Field } from "@/ui/forms/field";
import { TitledSheet } from "@/ui/sheets/titled-sheet";
import { formatDay } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import type { PeriodInvoicing } from "./use-period-invoicing";

const REASON_MAX_LENGTH = 1000;

/** The owner's reason, without which an ended period gets no invoice. It is kept while the record is open. */
export function EndedPeriodReason({ period, invoicing }: { period: LocalPeriod; invoicing: PeriodInvoicing }) {
  const { reasonOf, reasonSheet, startReason, changeReason, closeReason, isDisabled } = invoicing;
  const draft = reasonOf(period.id);
  // A draft of spaces alone counts as blank, so it keeps the "Enter" label and a disabled "Save
  // reason". `resolveInvoiceIssueIntent` trims in the same way and would return null for it.
  const isBlank = draft.trim() === "";
  return (
    <>
      <Note text="This period has ended. An owner exception reason is required." />
      <ActionButton
        label={isBlank ? "Enter owner exception reason" : "Edit exception reason"}
        variant="quiet"
        disabled={isDisabled}
        onPress={() => startReason(period.id)}
      />
      <TitledSheet title="Owner exception reason" visible={reasonSheet === period.id} onClose={closeReason}>
        <ThemedText kind="body">
          {`This period ended on ${formatDay(period.lastValidDate)}. A business owner must approve the exception and record a reason before an invoice can be issued for it.`}
        </ThemedText>
        <Field
          label="Exception reason"
          multiline
          autoFocus
          autoCapitalize="sentences"
          maxLength={REASON_MAX_LENGTH}
          value={draft}
          onChangeText={(text) => changeReason(period.id, text)}
        />
        <PinnedBar>
          <ActionPair
            main={<ActionButton label="Save reason" disabled={isBlank} onPress={closeReason} />}
            other={<ActionButton label="Cancel" variant="quiet" onPress={closeReason} />}
          />
        </PinnedBar>
      </TitledSheet>
    </>
  );
}
