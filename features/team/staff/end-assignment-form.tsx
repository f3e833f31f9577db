/*
 * Ends an assignment in two steps held in one component: a note with an optional reason, then a
 * typed check of the name. The second step's button hands the reason to useEndAssignment, whose
 * status and busy flag come back to this form. Both drafts live above the step, so going back and
 * forth loses neither.
 */
import { useState } from "react";
import { ActionButton } from "@/ui/blocks/action-button";
import { ActionPair } from "@/ui/blocks/action-pair";
import { Notice } from "@/ui/blocks/notice";
import { PinnedBar, Revealed } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { Field } from "@/ui/forms/field";
import { ThemedText } from "@/ui/text/themed-text";
import { endAssignmentConfirmed } from "./staff-detail-rules";
import { type EndProps, useEndAssignment } from "./use-assignment-writes";

/** A note first, then the typed name: nobody ends an assignment by a slip. */
export function EndAssignmentForm(props: EndProps) {
  const { displayName } = props.assignment;
  const [step, setStep] = useState<"note" | "verify">("note");
  const [reason, setReason] = useState("");
  const [typed, setTyped] = useState("");
  // Called ahead of the early return below, because hooks must run in the same order on both
  // steps.
  const { busy, status, end } = useEndAssignment(props);
  if (step === "note") {
    return (
      <>
        <Notice label="What ending does">
          Access stops at once. The roster keeps the row, its history and the reason you save here. Ending is refused while an open cash session or a pending
          handover exists; resolve that first.
        </Notice>
        <Field
          label="Message or reason (optional)"
          value={reason}
          onChangeText={setReason}
          autoCapitalize="sentences"
          hint="Saved with the end of this assignment. Leave blank to end it without a reason."
          placeholder="e.g. moved to another gym"
          editable={!busy}
        />
        <PinnedBar>
          <ActionButton label="Continue" onPress={() => setStep("verify")} />
        </PinnedBar>
      </>
    );
  }
  // Worked out anew on each render, against the name as the assignment holds it now. The button is
  // disabled until it is true, and onPress checks it again before sending. For Divya Menon,
  // surrounding spaces pass while divya menon in small letters does not.
  const confirmed = endAssignmentConfirmed(typed, displayName);
  return (
    <>
      <Revealed>
        <StatusLine message={`Final step: type ${displayName} exactly, then choose Yes. Ending sends immediately and access stops at once.`} />
      </Revealed>
      {reason.trim() ? <ThemedText kind="body" tone="muted">{`Reason saved with the end: ${reason.trim()}`}</ThemedText> : null}
      <Field
        label={`Type ${displayName} to confirm`}
        value={typed}
        onChangeText={setTyped}
        // Whoever has given no name goes by the address.
        autoCapitalize={displayName.includes("@") ? "none" : "words"}
        editable={!busy}
      />
      <PinnedBar>
        <StatusLine {...status} />
        <ActionPair
          main={
            <ActionButton
              label={busy ? "Ending…" : `Yes, end assignment for ${displayName}`}
              disabled={busy || !confirmed}
              onPress={() => confirmed && end(reason)}
            />
          }
          other={<ActionButton label="Back" variant="quiet" disabled={busy} onPress={() => setStep("note")} />}
        />
      </PinnedBar>
    </>
  );
}
