/*
 * Takes the plan, an optional start date and its reason, and shows the resulting dates before a
 * period is recorded. The state lives in `usePeriodIssue`: the form draws what the hook gives and
 * reports edits through `change`, one field at a time. One button serves both steps through
 * `submit`, labelled "Check dates" until `isReady` and "Record period" after that. While
 * recording, the entries and this button are off, but Close still works.
 */
import { PERIOD_REASON_MAX_LENGTH } from "@/contracts/members/membership-plan-values";
import { periodStatusLabel, planLabels } from "@/features/members/member-labels";
import { ActionButton } from "@/ui/blocks/action-button";
import { ActionPair } from "@/ui/blocks/action-pair";
import { PinnedBar, Revealed } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { Choices } from "@/ui/forms/choices";
import { Field } from "@/ui/forms/field";
import { formatDay } from "@/ui/text/display-dates";
import { ThemedText } from "@/ui/text/themed-text";
import { periodOverlapCopy, periodPlanKinds } from "./period-rules";
import { type Dates, type PeriodIssue, type PeriodPreview, usePeriodIssue } from "./use-period-issue";

/**
 * Made once when the module loads; the choices stand in the order of `periodPlanKinds`.
 */
const PLANS = periodPlanKinds.map((kind) => ({ value: kind, label: planLabels[kind] }));

/**
 * `onClose` stays with the form, and the rest goes to the hook as it is.
 */
export function PeriodIssueForm({ onClose, ...issue }: PeriodIssue & { onClose: () => void }) {
  // `errors` stand beside their fields, while a failed check in `state` and `problem` are told
  // above the buttons. A pending check turns off the main button too, so a second press cannot
  // submit meanwhile. `earlier` is shown only together with a preview. That block is keyed by the
  // start date: another start mounts it anew, the same start updates it in place.
  const { entries, errors, change, state, preview, earlier, isReady, problem, recording, submit } = usePeriodIssue(issue);
  return (
    <>
      <ThemedText kind="body" tone="muted">
        The dates are shown below before anything is recorded.
      </ThemedText>
      <Choices name="Plan" ground="background" options={PLANS} selected={entries.planKind} disabled={recording} onSelect={(planKind) => change({ planKind })} />
      <StatusLine tone="danger" message={errors.planKind} />
      <Field
        label="Start date (optional, YYYY-MM-DD)"
        spokenLabel="Start date, optional"
        placeholder="Leave blank and the server suggests the start"
        dateForm="YYYY-MM-DD"
        editable={!recording}
        error={errors.startDate}
        value={entries.startDate}
        onChangeText={(startDate) => change({ startDate })}
      />
      <Field
        label="Reason (required with a start date)"
        spokenLabel="Reason, required with a start date"
        placeholder="Why this start date"
        autoCapitalize="sentences"
        maxLength={PERIOD_REASON_MAX_LENGTH}
        editable={!recording}
        error={errors.reason}
        value={entries.reason}
        onChangeText={(reason) => change({ reason })}
      />
      {preview ? (
        <Revealed key={preview.startDate}>
          <StatusLine message={earlier && earlierCopy(earlier)} />
          <StatusLine message={previewCopy(preview)} />
          <StatusLine tone="danger" message={preview.overlap ? periodOverlapCopy : null} />
        </Revealed>
      ) : null}
      <PinnedBar>
        <StatusLine message={state.status === "pending" ? "Checking the dates…" : null} />
        <StatusLine tone="danger" message={state.status === "failed" ? state.message : null} />
        <StatusLine tone="danger" message={problem} />
        <ActionPair
          main={
            <ActionButton
              label={recording ? "Recording…" : isReady ? "Record period" : "Check dates"}
              disabled={recording || state.status === "pending"}
              onPress={submit}
            />
          }
          other={<ActionButton label="Close" variant="quiet" onPress={onClose} />}
        />
      </PinnedBar>
    </>
  );
}

/**
 * For an earlier try that did get recorded. Its dates are told next to the new preview, so that
 * staff do not record a second period by mistake.
 */
const earlierCopy = ({ startDate, lastValidDate }: Dates) =>
  `Your last try was recorded: starts ${formatDay(startDate)}, last valid day ${formatDay(lastValidDate)}. What follows would be another period.`;

/**
 * Puts the dates, the anchor day and the status into one sentence. Where `suggested` is set,
 * "Suggested start." follows it, which tells such a start from one that was typed in.
 */
function previewCopy({ startDate, lastValidDate, anchorDay, status, suggested }: PeriodPreview): string {
  const dates = `Preview: starts ${formatDay(startDate)}, last valid day ${formatDay(lastValidDate)}`;
  return `${dates}, anchor day ${anchorDay}, status ${periodStatusLabel(status)}.${suggested ? " Suggested start." : ""}`;
}
