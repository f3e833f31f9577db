/*
 * Puts a plan change into words, once for a check before it is sent and once more while a sent one
 * is under way or has no clear outcome. Both views run their payload through changeLines, draw the
 * result with ChangeRows and pin two buttons below. They differ in where the payload comes from
 * and in which editor actions the buttons call. No state is kept here: message, busy and the
 * actions all come from the editor hook.
 */
import { ActionButton } from "@/ui/blocks/action-button";
import { ActionPair } from "@/ui/blocks/action-pair";
import { PinnedBar, Revealed } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { GroupHeading } from "@/ui/text/group-heading";
import { useSpokenText } from "@/ui/text/live-text";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { type BranchName, describeChange, type Plan, type PlanSaveBody, type PlanSavePayload, planSavePayloadOf } from "./membership-plan-rules";
import type { usePlanEditor } from "./use-plan-editor";

type Editor = ReturnType<typeof usePlanEditor>;
type Change = { plan: Plan | null; currency: string; nameOf: BranchName };

export function PlanReview({ editor: { message, busy, confirm, backToEditing }, payload, ...change }: Change & { editor: Editor; payload: PlanSavePayload }) {
  const lines = changeLines({ payload, ...change });
  // The heading and the rows are joined into one text, so what is spoken is built from the same
  // lines that are shown.
  useSpokenText(`${HEADING}. ${lines.join(". ")}`);
  return (
    <>
      <ChangeRows lines={lines} />
      <PinnedBar>
        <StatusLine tone="danger" message={message} />
        <ActionPair
          main={<ActionButton label={busy ? "Saving…" : "Save price revision"} disabled={busy} onPress={confirm} />}
          other={<ActionButton variant="quiet" label="Back to editing" disabled={busy} onPress={backToEditing} />}
        />
      </PinnedBar>
    </>
  );
}

/** A save under way, or one whose outcome is unknown. */
export function HeldSave({ editor: { message, busy, retry, discard }, body, ...change }: Change & { editor: Editor; body: PlanSaveBody }) {
  // The held body is turned back into a payload, so the rows describe the save that was sent and
  // not the present draft.
  return (
    <>
      <ChangeRows lines={changeLines({ payload: planSavePayloadOf(body), ...change })} />
      <PinnedBar>
        <StatusLine tone="danger" message={message} />
        <ActionPair
          main={<ActionButton label={busy ? "Saving…" : "Retry saving"} disabled={busy} onPress={retry} />}
          other={<ActionButton variant="quiet" label="Discard this save" disabled={busy} onPress={discard} />}
        />
      </PinnedBar>
      <Note kind="caption" text="Discard only if the price is confirmed missing from the history. Discarding and saving again can add a second entry." />
    </>
  );
}

const HEADING = "Review before saving";

/**
 * Gives one row per change: a label "Name" with from "Mornings" and to "Early mornings" becomes
 * "Name: Mornings → Early mornings".
 */
function changeLines({ payload, plan, currency, nameOf }: Change & { payload: PlanSavePayload }): string[] {
  const lines = describeChange(plan, payload, currency, nameOf).map(({ label, from, to }) => `${label}: ${from} → ${to}`);
  // A null or empty reason adds no row.
  return payload.reason ? [...lines, `Reason: ${payload.reason}`] : lines;
}

/**
 * The text of a row is also its React key, so two rows of one change must not read the same.
 */
function ChangeRows({ lines }: { lines: readonly string[] }) {
  return (
    <>
      <Revealed>
        <GroupHeading text={HEADING} />
      </Revealed>
      {lines.map((line) => (
        <ThemedText key={line} kind="body">
          {line}
        </ThemedText>
      ))}
    </>
  );
}
