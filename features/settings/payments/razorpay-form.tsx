/*
 * Takes new Razorpay credentials from the owner and sends them. One draft in state feeds the mode
 * choice and the three text fields. Each render checks the draft afresh and hands it to the save
 * hook, whose busy flag locks the inputs and whose `save` runs from the button. Stored secrets
 * never reach the fields: they start blank, and blank means keep.
 */
import { useState } from "react";
import { ActionButton } from "@/ui/blocks/action-button";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { Choices } from "@/ui/forms/choices";
import { Field } from "@/ui/forms/field";
import { ThemedText } from "@/ui/text/themed-text";
import { emptyRazorpayForm, type RazorpayCredentialDraft, validateRazorpayForm } from "./razorpay-rules";
import { type CredentialsSaveProps, useCredentialsSave } from "./use-online-payments";

const MODES = [
  { value: "test", label: "Test" },
  { value: "live", label: "Live" },
] as const;

/** Drawn only while its sheet is open: closing it forgets everything typed. */
export function RazorpayForm(props: CredentialsSaveProps) {
  const { configured, mode } = props.config;
  // The stored mode is carried over so that a replaced key is checked against it; with none stored
  // the draft begins in test mode. The initial value counts at the first render alone, so a config
  // read again later does not overwrite what was typed.
  const [draft, setDraft] = useState<RazorpayCredentialDraft>({ ...emptyRazorpayForm, mode: mode ?? "test" });
  const change = (fields: Partial<RazorpayCredentialDraft>) => setDraft((held) => ({ ...held, ...fields }));
  // Derived on each render, never stored. With credentials already stored, an untouched form
  // yields one error, so the button starts out disabled.
  const errors = validateRazorpayForm(draft, configured);
  const { busy, status, save } = useCredentialsSave(props, draft);
  return (
    <>
      <Choices ground="background" name="Mode" options={MODES} selected={draft.mode} disabled={busy} onSelect={(chosen) => change({ mode: chosen })} />
      <Field
        label="Key id"
        value={draft.keyId}
        onChangeText={(keyId) => change({ keyId })}
        editable={!busy}
        hint="Starts with rzp_test_ or rzp_live_ and must match the mode."
      />
      <Field
        label="Key secret"
        value={draft.keySecret}
        onChangeText={(keySecret) => change({ keySecret })}
        editable={!busy}
        secure
        hint="Write-only. Leave blank to keep the stored secret."
      />
      <Field
        label="Webhook secret"
        value={draft.webhookSecret}
        onChangeText={(webhookSecret) => change({ webhookSecret })}
        editable={!busy}
        secure
        hint="Write-only. Leave blank to keep the stored webhook secret."
      />
      {errors.map((error) => (
        <ThemedText key={error} kind="caption" tone="danger">
          {error}
        </ThemedText>
      ))}
      <PinnedBar>
        <StatusLine {...status} />
        <ActionButton label={busy ? "Saving…" : "Save credentials"} disabled={busy || errors.length > 0} onPress={save} />
      </PinnedBar>
    </>
  );
}
