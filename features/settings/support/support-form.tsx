import { useState } from "react";
import { ActionButton } from "@/ui/blocks/action-button";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { Choices } from "@/ui/forms/choices";
import { Field } from "@/ui/forms/field";
import { type OwnerRequestType, ownerRequestTypeLabels } from "./owner-requests";
import { useSupportRequest } from "./use-owner-requests";

const TYPES: { value: OwnerRequestType; label: string }[] = [
  { value: "gym_block", label: ownerRequestTypeLabels.gym_block },
  { value: "gym_unblock", label: ownerRequestTypeLabels.gym_unblock },
];

export function SupportForm(props: { businessId: string; onSaved: (message: string) => void }) {
  const [requestType, setRequestType] = useState<OwnerRequestType>("gym_block");
  const [note, setNote] = useState("");
  const { busy, status, send } = useSupportRequest(props);
  return (
    <>
      <Choices ground="background" name="Request type" options={TYPES} selected={requestType} disabled={busy} onSelect={setRequestType} />
      <Field label="Note" value={note} onChangeText={setNote} editable={!busy} autoCapitalize="sentences" multiline hint="Optional, up to 1000 characters." />
      <PinnedBar>
        <StatusLine {...status} />
        <ActionButton label={busy ? "Sending…" : "Send request"} disabled={busy} onPress={() => send({ requestType, note })} />
      </PinnedBar>
    </>
  );
}
