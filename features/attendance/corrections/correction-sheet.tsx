/*
 * Draws the form for correcting one visit and leaves it to useCorrection what may be changed or
 * sent. The hook's result goes whole to the fields and to the step buttons, so both follow the
 * same phase. While editing, the fields are open and a preview comes next; once previewed, they
 * are locked and saving is possible; a held attempt can be repeated, discarded or left with
 * Cancel.
 */
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { PinnedBar, Revealed } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { Choices } from "@/ui/forms/choices";
import { DateTimeFields } from "@/ui/forms/date-time-fields";
import { Field } from "@/ui/forms/field";
import { FullSheet } from "@/ui/sheets/full-sheet";
import { useSpokenText } from "@/ui/text/live-text";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { correctionKindNeedsTime, correctionKinds, correctionReasonLimit, offeredCorrectionKinds, previewSummaryLines } from "./correction-rules";
import { type Correction, type CorrectionProps, useCorrection } from "./use-correction";

/**
 * canCorrectArrival decides only which kinds the fields offer; the hook doesn't read it.
 */
type CorrectionSheetProps = CorrectionProps & { canCorrectArrival: boolean };

/** Corrects a visit, for as long as it is drawn. */
export function CorrectionSheet(props: CorrectionSheetProps) {
  const { visit, timezone, onClose } = props;
  const correction = useCorrection(props);
  const { phase, error, busy } = correction;
  // The error and the preview are keyed, so a different message or request key mounts a new
  // Revealed instead of updating the old one. Cancel only closes: a held attempt stays stored and
  // comes back when the visit is opened again, whereas discarding removes it.
  return (
    <FullSheet title="Correct visit" busy={busy} onClose={onClose}>
      <ThemedText kind="heading" role="heading" aria-level={2}>
        Correct visit
      </ThemedText>
      <Note text={`${visit.memberName} · ${timezone}. The correction is appended with a reason; nothing is rewritten silently.`} />
      <Fields correction={correction} canCorrectArrival={props.canCorrectArrival} />
      {error ? (
        <Revealed key={error}>
          <StatusLine message={error} tone="danger" />
        </Revealed>
      ) : null}
      {phase.name === "previewed" ? (
        <Revealed key={phase.request.requestKey}>
          <Preview lines={previewSummaryLines(phase.preview, timezone)} />
        </Revealed>
      ) : null}
      {phase.name === "previewed" ? <ActionButton variant="quiet" label="Change this correction" disabled={busy} onPress={correction.changeAgain} /> : null}
      {phase.name === "held" ? <ActionButton variant="quiet" label="Discard this attempt" disabled={busy} onPress={correction.discard} /> : null}
      <ActionButton variant="quiet" label="Cancel" disabled={busy} onPress={onClose} />
      <PinnedBar>
        <Steps correction={correction} />
      </PinnedBar>
    </FullSheet>
  );
}

function Preview({ lines }: { lines: readonly string[] }) {
  // The lines are spoken as one text: "A" and "B" become "Preview: A, B". Below, each line is its
  // own React key, so no two lines may be equal.
  useSpokenText(`Preview: ${lines.join(", ")}`);
  return (
    <Panel title="Preview">
      {lines.map((line) => (
        <ThemedText key={line} kind="body">
          {line}
        </ThemedText>
      ))}
      <Note text="Nothing has been saved yet. Save to append this correction." />
    </Panel>
  );
}

/** The next step is the filled button. */
function Steps({ correction: { phase, busy, preview, save } }: { correction: Correction }) {
  // Editing fills the preview button and blocks saving; previewed fills "Save correction" but
  // still allows "Preview again"; held fills "Retry save" and blocks the preview, since the
  // earlier request may already have been applied. While busy both are disabled, so a second press
  // can't start another request.
  return (
    <>
      <StatusLine message={busy ? "Working…" : null} />
      <WrapRow>
        <Share least={140}>
          <ActionButton
            variant={phase.name === "editing" ? "primary" : "quiet"}
            label={phase.name === "previewed" ? "Preview again" : "Preview correction"}
            disabled={busy || phase.name === "held"}
            onPress={preview}
          />
        </Share>
        <Share least={140}>
          <ActionButton
            variant={phase.name === "editing" ? "quiet" : "primary"}
            label={phase.name === "held" ? "Retry save" : "Save correction"}
            disabled={busy || phase.name === "editing"}
            onPress={save}
          />
        </Share>
      </WrapRow>
    </>
  );
}

function Fields({ correction, canCorrectArrival }: { correction: Correction } & Pick<CorrectionSheetProps, "canCorrectArrival">) {
  const { draft, phase, busy, change, chooseKind } = correction;
  // The fields are locked after a preview too, so what they show is what saving sends. The hook's
  // change refuses edits under the same condition.
  const isLocked = busy || phase.name !== "editing";
  // A held request may be of a kind that this person isn't offered now, so all kinds are listed
  // and the selected one is among them.
  const kinds = phase.name === "held" ? correctionKinds : offeredCorrectionKinds(canCorrectArrival);
  // The counter leaves out blanks at both ends while maxLength counts them: "late" with a blank on
  // either side shows as 4 but uses 6.
  return (
    <>
      <Panel title="What needs correcting?">
        <Choices
          name="What needs correcting?"
          options={kinds.map(({ id, label }) => ({ value: id, label }))}
          selected={draft.kind}
          disabled={isLocked}
          onSelect={chooseKind}
        />
        <ThemedText kind="label" tone="muted">
          {correctionKinds.find(({ id }) => id === draft.kind)?.detail}
        </ThemedText>
      </Panel>
      {correctionKindNeedsTime(draft.kind) ? (
        <Panel title="Corrected time">
          <Note text={draft.kind === "arrival" ? "A corrected arrival must stay on the original business date." : "The check-out time in the gym timezone."} />
          <DateTimeFields
            date={{ value: draft.date, onChangeText: (date) => change({ date }), spokenLabel: "Corrected date", placeholder: "2026-11-16" }}
            time={{ value: draft.time, onChangeText: (time) => change({ time }), spokenLabel: "Corrected time", placeholder: "09:30" }}
            disabled={isLocked}
          />
        </Panel>
      ) : null}
      <Panel title="Reason">
        <Field
          spokenLabel="Correction reason"
          placeholder="Briefly say what happened"
          multiline
          autoCapitalize="sentences"
          maxLength={correctionReasonLimit}
          value={draft.reason}
          editable={!isLocked}
          hint={`${draft.reason.trim().length}/${correctionReasonLimit} characters`}
          onChangeText={(reason) => change({ reason })}
        />
      </Panel>
    </>
  );
}
