/**
 * Counts how often the staff session changed. The live area is built anew at every advance, and whoever waited for an
 * answer compares the count before and after to drop what belongs to an earlier session.
 */
let epoch = 0;

/** Known to be ended or refused, and not confirmed since: further refusals then say nothing new. */
let invalid = false;

const listeners = new Set<() => void>();

export function getStaffSessionEpoch(): number {
  return epoch;
}

/** Calls the listener after each advance; gives the function that ends it. */
export function subscribeStaffSessionEpoch(listener: () => void): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

/** The server refused the session. */
export function invalidateStaffSession(): void {
  if (invalid) return;
  invalid = true;
  advance();
}

/** The server accepted the session; nobody is told. */
export function confirmStaffSession(): void {
  invalid = false;
}

export function establishStaffSession(): void {
  invalid = false;
  advance();
}

export function endStaffSession(): void {
  invalid = true;
  advance();
}

/** Builds the live area anew within the same session. */
export function resetStaffLiveRoutes(): void {
  advance();
}

function advance(): void {
  epoch += 1;
  for (const listener of [...listeners]) listener();
}
