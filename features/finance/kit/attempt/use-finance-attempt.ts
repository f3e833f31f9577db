/*
 * Ties the money write of one form to React. A core made for the identity holds the state and the
 * actions, and the component is drawn again when a value it reads there has changed. News of the
 * attempt comes from the store, under the core's identity; failure, validation and the new
 * beginning are heard from the core itself.
 */
import { useCallback, useMemo, useSyncExternalStore } from "react";
import { createFinanceAttemptCore, type FinanceAttemptCore, type FinanceAttemptIdentity } from "./attempt-core";
import { subscribeAttempt } from "./finance-attempt-store";

export type UseFinanceAttempt<Payload> = Pick<
  FinanceAttemptCore<Payload>,
  "attempt" | "failure" | "validation" | "beginsAnew" | "setValidation" | "noteEntry" | "holdBack" | "send" | "retry" | "startNew" | "showIn"
>;

/** The money write of one form. `Payload` is its request body without the key; forms that share an identity name the union of theirs. */
export function useFinanceAttempt<Payload>({ accountId, businessId, command, targetId }: FinanceAttemptIdentity): UseFinanceAttempt<Payload> {
  // The parts of the identity are the dependencies, not the object around them: a caller may pass
  // a new literal at each drawing and still keep its core.
  const core = useMemo(() => createFinanceAttemptCore<Payload>({ accountId, businessId, command, targetId }), [accountId, businessId, command, targetId]);
  // Kept per core, since React subscribes anew whenever it is handed another function.
  const subscribe = useCallback((listener: () => void) => subscribeAttempt(core.identity, listener), [core]);
  const attempt = useSyncExternalStore(subscribe, () => core.attempt);
  const failure = useSyncExternalStore(core.subscribe, () => core.failure);
  const validation = useSyncExternalStore(core.subscribe, () => core.validation);
  const beginsAnew = useSyncExternalStore(core.subscribe, () => core.beginsAnew);
  const { setValidation, noteEntry, holdBack, send, retry, startNew, showIn } = core;
  return { attempt, failure, validation, beginsAnew, setValidation, noteEntry, holdBack, send, retry, startNew, showIn };
}
