/*
 * Lets the owner choose a request type, add a note and send both. The draft lives in this
 * component and goes to useSupportRequest on each render, so `send` works with the values last
 * drawn. Removing the form from the tree discards the draft, which is how each newly opened sheet
 * starts empty.
 */
import { useState } from "react";
import { ActionButton } from "@/ui/blocks/action-button";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { Choices } from "@/ui/forms/choices";
import { Field } from "@/ui/forms/field";
import { type OwnerRequestType, ownerRequestTypeLabels } from "./owner-requests";
import { type SupportDraft, type SupportRequestProps, useSupportRequest } from "./use-owner-requests";

/**
 * The labels come from the table that also titles the saved requests, so both places use the same
 * words.
 */
const TYPES: { value: OwnerRequestType; label: string }[] = [
  { value: "gym_block", label: ownerRequestTypeLabels.gym_block },
  { value: "gym_unblock", label: ownerRequestTypeLabels.gym_unblock },
];

export function SupportForm(props: SupportRequestProps) {
  // The type starts out chosen and the note is optional, so the form can be sent at once and needs
  // no check beyond `busy`.
  const [draft, setDraft] = useState<SupportDraft>({ requestType: "gym_block", note: "" });
  // While busy, the type, the note and the button are all locked, so the draft stays the one that
  // was sent.
  const { busy, status, send } = useSupportRequest(props, draft);
  return (
    <>
      <Choices
        ground="background"
        name="Request type"
        options={TYPES}
        selected={draft.requestType}
        disabled={busy}
        onSelect={(requestType) => setDraft({ ...draft, requestType })}
      />
      <Field
        label="Note"
        value={draft.note}
        onChangeText={(note) => setDraft({ ...draft, note })}
        editable={!busy}
        autoCapitalize="sentences"
        multiline
        hint="Optional, up to 1000 characters."
      />
      <PinnedBar>
        <StatusLine {...status} />
        <ActionButton label={busy ? "Sending…" : "Send request"} disabled={busy} onPress={send} />
      </PinnedBar>
    </>
  );
}
