import { type ReactNode, useEffect, useState } from "react";
import type { TextInputInstance } from "react-native";
import { FieldError } from "@/features/finance/kit/fields/field-error";
import { FieldOrder } from "@/features/finance/kit/fields/field-order";
import { announce } from "@/platform/page/announce";
import { useIsInFront, useIsShown } from "@/platform/page/in-front";
import { Revealed } from "@/ui/blocks/pinned-bar";
import { EntryListener } from "@/ui/forms/entry-listener";
import { useLatest } from "@/ui/loading/latest";
import { ActionFeedback } from "./action-feedback";
import type { FinanceWrite } from "./attempt-core";
import { AttemptPanel } from "./attempt-panel";
import type { FinanceAttemptRow } from "./finance-attempt-store";
import { lookFirst, type Remainder } from "./look-first";
import type { UseFinanceAttempt } from "./use-finance-attempt";

/** The screen around a form, which reads again by itself. */
export type FormHost = {
  /** After a confirmed write: closes the form's sheet, or says a sentence. */
  onChanged: () => void;
};

type AttemptFormProps<Payload> = {
  /** Names the write above its frozen values: "Record bill". */
  action: string;
  /** Names what is changed to whoever has left the form, where the frozen values don't. */
  about?: string;
  form: UseFinanceAttempt<Payload>;
  write: FinanceWrite<Payload>;
  host: FormHost;
  /** Stands last, below what keeps the form from being sent. */
  button: ReactNode;
  /** The fields. */
  children: ReactNode;
};

/** The fields of a money write, or its held attempt in their place. */
export function AttemptForm<Payload>({ button, children, ...held }: AttemptFormProps<Payload>) {
  const { attempt, failure, validation, noteEntry } = held.form;
  const [inputs] = useState(() => new Set<TextInputInstance>());
  useShownForm(held);
  if (attempt) return <HeldPanel {...held} />;
  return (
    <>
      <EntryListener value={noteEntry}>
        <FieldOrder value={inputs}>{children}</FieldOrder>
      </EntryListener>
      {validation ? (
        <Revealed key={validation}>
          <FieldError message={validation} />
        </Revealed>
      ) : null}
      {failure ? (
        <Revealed>
          <ActionFeedback tone="error" message={failure.message} />
        </Revealed>
      ) : null}
      {button}
    </>
  );
}

type HeldAttemptProps<Payload> = Omit<AttemptFormProps<Payload>, "button" | "children">;

/** For a screen that hides more than the fields while the attempt is held. */
export function HeldAttempt<Payload>(held: HeldAttemptProps<Payload>) {
  useShownForm(held);
  return <HeldPanel {...held} />;
}

function HeldPanel<Payload>({ action, form: { attempt, failure, retry, startNew }, write }: HeldAttemptProps<Payload>) {
  if (!attempt) return null;
  return (
    <AttemptPanel
      title={`${action} — not confirmed as saved`}
      state={attempt.state}
      rows={attempt.rows}
      message={failure?.message}
      onRetry={() => void retry(write)}
      onStartNew={startNew}
    />
  );
}

/**
 * Tells the host of a saved write, whichever form has sent it. One that was closed meanwhile tells nothing: something else may be
 * open there.
 */
function useShownForm<Payload>({ action, about, form: { showIn }, host }: HeldAttemptProps<Payload>): void {
  const isShown = useIsShown();
  const isInFront = useIsInFront();
  const latest = useLatest({ action, about, host });
  useEffect(
    () =>
      showIn({
        action: () => latest.current.action,
        about: () => latest.current.about,
        isShown: () => isShown.current,
        isInFront,
        onSaved: () => {
          announce("Saved.");
          latest.current.host.onChanged();
        },
      }),
    [showIn, isShown, isInFront, latest],
  );
}

/** What a form sends with the lines that name it, or the first thing that keeps it from being sent. */
export type PreparedWrite<Payload> = { problem: string } | { payload: Payload; rows: readonly FinanceAttemptRow[] };

type Sender<Payload> = Pick<AttemptFormProps<Payload>, "form" | "write">;

/** With what is left of the record that the sum is for, it looks first whether a colleague was quicker. */
export function sendPrepared<Payload>(prepared: PreparedWrite<Payload>, { form, write }: Sender<Payload>, remainder?: Remainder): void {
  if ("problem" in prepared) form.setValidation(prepared.problem);
  else void form.send(prepared.payload, prepared.rows, remainder ? lookFirst(write, remainder, form.failure?.kind === "overtaken") : write);
}
