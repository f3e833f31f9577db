import { tellOfHeldSaves } from "@/api/held-saves";

/** A line of what is being sent, as the form showed it: "Branch", "Koramangala". */
export type FinanceAttemptRow = { label: string; value: string };

export const rowsText = (rows: readonly FinanceAttemptRow[]) => rows.map(({ label, value }) => `${label}: ${value}`).join("\n");

/** A money write whose outcome is not known yet. Key and body stay as they were first sent. */
export type FinanceAttempt<Payload = unknown> = {
  requestKey: string;
  payload: Payload;
  rows: readonly FinanceAttemptRow[];
  /** "ambiguous": the last request ended without a definite answer. */
  state: "pending" | "ambiguous";
};

/**
 * Every unconfirmed money write, for as long as the application runs: closing a form, signing out or changing gyms loses
 * none. Nothing is written to the phone.
 */
const attempts = new Map<string, FinanceAttempt>();
tellOfHeldSaves(() => attempts.size > 0);
const listeners = new Map<string, Set<() => void>>();

/** `targetId` is the record that the write acts on, or "new": all forms that create one kind of record share an attempt. */
export function attemptIdentity(accountId: string, businessId: string, command: string, targetId: string): string {
  return [accountId, businessId, command, targetId].join("|");
}

export function getAttempt(identity: string): FinanceAttempt | null {
  return attempts.get(identity) ?? null;
}

export function setAttempt(identity: string, attempt: FinanceAttempt | null): void {
  if (attempt) attempts.set(identity, attempt);
  else attempts.delete(identity);
  for (const listener of [...(listeners.get(identity) ?? [])]) listener();
}

export function subscribeAttempt(identity: string, listener: () => void): () => void {
  const held = listeners.get(identity) ?? new Set();
  listeners.set(identity, held.add(listener));
  return () => {
    held.delete(listener);
    if (held.size === 0 && listeners.get(identity) === held) listeners.delete(identity);
  };
}
