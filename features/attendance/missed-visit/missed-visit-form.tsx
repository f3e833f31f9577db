/*
 * Draws the missed visit form from what useMissedVisit returns, and holds no draft or request
 * state itself. The fields report edits through `change`, and one main button calls `record` for a
 * first sending as well as for a retry. Boxes and notes follow the outcome: recorded, kept on the
 * phone, held or refused. Since the button is pinned and can be pressed from anywhere in the form,
 * results, errors and the closing question are brought into view through Revealed and InView.
 */
import { type ReactNode, useEffect, useRef } from "react";
import { type HostInstance, View } from "react-native";
import { keptCopy } from "@/data/outbox/outbox";
import { useKeptState } from "@/data/outbox/use-outbox";
import { ActionButton } from "@/ui/blocks/action-button";
import { ActionPair } from "@/ui/blocks/action-pair";
import { Panel } from "@/ui/blocks/panel";
import { PinnedBar, Revealed, useReveal } from "@/ui/blocks/pinned-bar";
import { Row } from "@/ui/blocks/row";
import { StatusLine } from "@/ui/blocks/status-line";
import { BranchChoice } from "@/ui/forms/branch-choice";
import { ChipScroller } from "@/ui/forms/chip-rows";
import { Field } from "@/ui/forms/field";
import { FieldLabel } from "@/ui/forms/field-label";
import { OptionChip } from "@/ui/forms/option-chip";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { spacingTokens } from "@/ui/theme/tokens";
import { missedVisitAmbiguousCopy, missedVisitQuarantineCopy, missedVisitRecordedCopy, missedVisitRetryUnavailableCopy } from "./missed-visit-attempt";
import { CloseQuestion, NewRecordingQuestion, TextBox } from "./missed-visit-questions";
import { missedVisitCopy, missedVisitDateOptions, missedVisitReasonLimit } from "./missed-visit-rules";
import { type MissedVisit, type MissedVisitFormProps, type RecordedMissedVisit, useMissedVisit } from "./use-missed-visit";

/** Adds a visit that the desk failed to record. */
export function MissedVisitForm<Visit extends RecordedMissedVisit>(props: MissedVisitFormProps<Visit>) {
  const visit = useMissedVisit(props);
  const { timezone, recorded, keptAs, heldState, isStale, problem, busy, isAllowed } = visit;
  // Called on every render, also while keptAs is still empty, because a hook must not stand behind
  // a condition.
  const kept = useKeptState(props, keptAs);
  // `busy` is asked first, so a retry under way reads "Recording…" and not "Retry same recording".
  const label = busy ? "Recording…" : heldState ? "Retry same recording" : "Record missed visit";
  // The keys on the Revealed boxes matter: another arrival or another problem text mounts a new
  // box instead of changing the one already there. The three warning notes are independent of each
  // other and use their own text as key. Close is disabled while a request runs and while its
  // question is open, so one press cannot ask twice.
  return (
    <Panel title="Record a missed visit">
      <Note
        text={`Enter the attested arrival in ${timezone}. Missed visits can be recorded for today or the previous 7 business-local days. The server confirms the visit and stamps it as recorded after the fact.`}
      />
      {isAllowed ? null : (
        <ThemedText kind="label" tone="danger">
          This account cannot record missed visits at this gym. Ask an owner for the retrospective permission.
        </ThemedText>
      )}
      {/* The form empties itself: with its end in view alone, the visit would seem lost. */}
      {recorded ? (
        <Revealed key={recorded.arrivedAt}>
          <RecordedBox visit={recorded} branches={props.branches} />
        </Revealed>
      ) : null}
      {keptAs ? (
        <Revealed>
          <TextBox title={keptCopy(kept)} text={kept === "waiting" ? WAITING_COPY : undefined} />
        </Revealed>
      ) : null}
      <Fields visit={visit} />
      {problem ? (
        <Revealed key={problem}>
          <StatusLine message={problem} tone="danger" />
        </Revealed>
      ) : null}
      {[
        heldState === "ambiguous" && missedVisitAmbiguousCopy,
        heldState === "quarantined" && missedVisitQuarantineCopy,
        isStale && missedVisitRetryUnavailableCopy,
      ].map((note) =>
        note ? (
          <ThemedText key={note} kind="label" tone="warning">
            {note}
          </ThemedText>
        ) : null,
      )}
      <PinnedBar>
        <ActionPair
          main={<ActionButton label={label} disabled={!visit.mayRecord} onPress={visit.record} />}
          other={<ActionButton variant="quiet" label="Close" disabled={busy || visit.question === "close"} onPress={visit.close} />}
        />
      </PinnedBar>
      <NewRecordingQuestion visit={visit} />
      <Note
        kind="caption"
        text="A missed visit is a staff attestation recorded after the fact. It never grants or denies entry, and the recorded membership basis stays informational."
      />
      <InView when={visit.question === "close"}>
        <CloseQuestion visit={visit} />
      </InView>
    </Panel>
  );
}

/**
 * Shown while the kept state is "waiting"; in other states the box has its title alone. The
 * constant may stand below the component because it is read at render time, when the module has
 * finished loading.
 */
const WAITING_COPY =
  "The recording stays on this phone and sends on its own when the phone is online. A refusal from the server appears under Needs attention.";

/** Locked while a recording is held: a retry sends exactly that one. */
function Fields({ visit: { timezone, today, choices, draft, errors, heldState, busy, change } }: { visit: MissedVisit }) {
  // Each held state locks the fields, "quarantined" included, where no retry is offered. An edit
  // would make the draft differ from the held request; the way back to editing is to start a new
  // recording.
  const isLocked = heldState !== null || busy;
  // The names stand in the order of the fields on the screen, so `find` gives the topmost error.
  // With both the date and the reason wrong, only the date is scrolled to; both still show their
  // messages. Keep this order in step with the layout below.
  const firstWrong = (["branchId", "date", "time", "reason"] as const).find((field) => errors[field]);
  // With no branch to choose from, a note takes the place of the choice. The hint to choose one
  // appears only while there are branches, none is chosen and no error is shown for it, so that
  // the user is not told twice.
  return (
    <>
      <Labelled label="Branch" error={errors.branchId} isFirstWrong={firstWrong === "branchId"}>
        {choices.length > 0 ? (
          <BranchChoice name="Branch" branches={choices} selectedId={draft.branchId} disabled={isLocked} onSelect={(branchId) => change({ branchId })} />
        ) : (
          <Note text="No branch is available for missed visits at this gym. Ask an owner to check your retrospective permission." />
        )}
        {choices.length > 0 && !draft.branchId && !errors.branchId ? <Note text={missedVisitCopy.branch} /> : null}
      </Labelled>
      <Labelled label={`Attested arrival date (${timezone})`} error={errors.date} isFirstWrong={firstWrong === "date"}>
        <ChipScroller label="Attested arrival date" disabled={isLocked}>
          {missedVisitDateOptions(today).map(({ date, label }) => (
            <OptionChip key={date} label={label} selected={date === draft.date} disabled={isLocked} onPress={() => change({ date })} />
          ))}
        </ChipScroller>
      </Labelled>
      <InView when={firstWrong === "time"}>
        <Field
          label="Attested arrival time · 24-hour"
          spokenLabel="Attested arrival time, 24-hour HH:MM"
          placeholder="HH:MM"
          dateForm="HH:MM"
          value={draft.time}
          error={errors.time}
          editable={!isLocked}
          onChangeText={(time) => change({ time })}
        />
      </InView>
      <InView when={firstWrong === "reason"}>
        <Field
          label="Reason"
          spokenLabel="Reason for the missed visit"
          placeholder="Why was this visit not recorded at the time?"
          multiline
          autoCapitalize="sentences"
          maxLength={missedVisitReasonLimit}
          value={draft.reason}
          error={errors.reason}
          editable={!isLocked}
          onChangeText={(reason) => change({ reason })}
        />
      </InView>
    </>
  );
}

/** The button stands in view at any place of the form; what it finds wrong must too. */
function InView({ when, children }: { when: boolean; children: ReactNode }) {
  // The ref sits on the wrapping View, so the label, control and message inside are revealed as
  // one piece.
  const view = useRef<HostInstance>(null);
  const reveal = useReveal();
  // Refs are set before effects run, so view.current is the mounted box here. The effect acts when
  // `when` turns true, not at each render while it stays true; typing in a marked field therefore
  // does not keep moving the form.
  useEffect(() => {
    if (when) reveal(view.current);
  }, [when, reveal]);
  return (
    <View ref={view} style={{ gap: spacingTokens.sm }}>
      {children}
    </View>
  );
}

/**
 * For the choices made with chips, which have no Field to draw their label and error. The time and
 * the reason hand both to Field and use InView directly.
 */
function Labelled({ label, error, isFirstWrong, children }: { label: string; error?: string; isFirstWrong: boolean; children: ReactNode }) {
  return (
    <InView when={isFirstWrong}>
      <FieldLabel text={label} ground="background" />
      {children}
      <StatusLine message={error} tone="danger" />
    </InView>
  );
}

/**
 * The arrival is shown by the phone's own clock, although it was entered in the gym's zone, hence
 * "device local" in the label: 09:30 in Kolkata reads as 04:00 on a phone set to UTC. A branch
 * that is no longer in the list is shown by its id, and a missing reason as "Not recorded".
 */
function RecordedBox({ visit, branches }: { visit: RecordedMissedVisit; branches: MissedVisitFormProps["branches"] }) {
  return (
    <TextBox title="Missed visit recorded">
      <Row label="Arrival · device local" value={new Date(visit.arrivedAt).toLocaleString("en-IN")} />
      <Row label="Branch" value={branches.find(({ id }) => id === visit.branchId)?.name ?? visit.branchId} />
      <Row label="Recording" value={missedVisitRecordedCopy} />
      <Row label="Reason" value={visit.retrospectiveReason ?? "Not recorded"} />
    </TextBox>
  );
}
