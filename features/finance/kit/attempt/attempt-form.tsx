import { type ReactNode, useEffect, useState } from "react";
import type { TextInputInstance } from "react-native";
import { FieldError } from "@/features/finance/kit/fields/field-error";
import { FieldOrder } from "@/features/finance/kit/fields/field-order";
import { Revealed } from "@/ui/blocks/pinned-bar";
import { EntryListener } from "@/ui/forms/entry-listener";
import { ActionFeedback } from "./action-feedback";
import type { FinanceWrite, FinanceWriteResult } from "./attempt-core";
import { AttemptPanel } from "./attempt-panel";
import type { FinanceAttemptRow } from "./attempt-store";
import type { UseFinanceAttempt } from "./use-finance-attempt";

/** What the screen around a form does when a write has ended. It reads again by itself. */
export type FormHost = {
  /** After a confirmed write: closes the form's sheet, or says a sentence. */
  onChanged: () => void;
  /** After a refusal. */
  onRefresh?: () => void;
  /** While the outcome is unclear, for a screen that shows the records beside the form: who starts anew looks there first. */
  onUnclear?: () => void;
};

type AttemptFormProps<Payload> = {
  /** Names the write above its frozen values: "Record bill". */
  action: string;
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
  const { attempt, failure, validation, setValidation } = held.form;
  const [inputs] = useState(() => new Set<TextInputInstance>());
  if (attempt) return <HeldAttempt {...held} />;
  return (
    <>
      {/* What was missing may stand there now; the next press says so if not. */}
      <EntryListener value={() => setValidation(null)}>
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

/** For a screen that hides more than the fields while the attempt is held. */
export function HeldAttempt<Payload>({ action, form, write, host }: Omit<AttemptFormProps<Payload>, "button" | "children">) {
  const { attempt, failure, retry, startNew, onEndElsewhere } = form;
  // The form that sent it may be gone: what this screen shows was then read before the answer.
  useEffect(() => onEndElsewhere((result) => tellHost(result, host)));
  if (!attempt) return null;
  return (
    <AttemptPanel
      title={`${action} — not confirmed as saved`}
      state={attempt.state}
      rows={attempt.rows}
      message={failure?.message}
      onRetry={() => void retry(write).then((result) => tellHost(result, host))}
      onStartNew={startNew}
    />
  );
}

/** What a form sends with the lines that name it, or the first thing that keeps it from being sent. */
export type PreparedWrite<Payload> = { problem: string } | { payload: Payload; rows: readonly FinanceAttemptRow[] };

export async function sendPrepared<Payload>(
  prepared: PreparedWrite<Payload>,
  { form, write, host }: Pick<AttemptFormProps<Payload>, "form" | "write" | "host">,
): Promise<void> {
  if ("problem" in prepared) return form.setValidation(prepared.problem);
  tellHost(await form.send(prepared.payload, prepared.rows, write), host);
}

/** For the result of `send`, too. */
export function tellHost(result: FinanceWriteResult, { onChanged, onRefresh, onUnclear }: FormHost): void {
  if (result === "ok") onChanged();
  if (result === "definite") onRefresh?.();
  if (result === "ambiguous") onUnclear?.();
}
