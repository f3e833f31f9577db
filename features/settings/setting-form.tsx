/*
 * Frames a settings change that carries a reason: the caller's fields, the reason field, then a
 * bar with the save status and the button. The form keeps no state; the caller holds the reason,
 * checks the input and passes the result back in as `check`.
 */
import type { ReactNode } from "react";
import type { SaveStatus } from "@/data/saves/send-attempt";
import { ActionButton } from "@/ui/blocks/action-button";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { Field } from "@/ui/forms/field";

type SettingFormProps<Payload> = {
  /** Of the button. */
  label: string;
  reason: string;
  onReason: (reason: string) => void;
  reasonHint?: string;
  /**
   * The payload exists only when the check passed, so the button cannot save unchecked values.
   */
  check: { ok: true; payload: Payload } | { ok: false };
  /**
   * Locks the reason and the button only; the caller has to lock its own children.
   */
  busy: boolean;
  status: SaveStatus | null;
  save: (payload: Payload) => void;
  children: ReactNode;
};

/** The fields of a change that is recorded with a reason, and below them what became of its save. */
export function SettingForm<Payload>({ label, reason, onReason, check, busy, status, save, children, ...texts }: SettingFormProps<Payload>) {
  const { reasonHint = "Optional note saved with this change." } = texts;
  return (
    <>
      {children}
      <Field label="Reason" value={reason} onChangeText={onReason} editable={!busy} autoCapitalize="sentences" multiline hint={reasonHint} />
      <PinnedBar>
        <StatusLine {...status} />
        <ActionButton label={busy ? "Saving…" : label} disabled={busy || !check.ok} onPress={() => check.ok && save(check.payload)} />
      </PinnedBar>
    </>
  );
}
