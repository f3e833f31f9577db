/**
 * Counts how often the staff session changed. The live area is built anew at every advance, and whoever waited for an
 * answer compares the count before and after to drop what belongs to an earlier session.
 */
let epoch = 0;

/** Known to be ended or refused, and not confirmed since: further refusals then say nothing new. */
let invalid = false;

/** Whose requests go out, as far as it is known. */
let staff: string | null = null;

/** From the end of a session until it is known who has come. */
let isAway = false;

/** Advances when somebody signs out or somebody else comes, not when a session has merely run out and its owner is back. */
let shift = 0;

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

/**
 * Whatever staff begin belongs to their shift. Once the next one has begun, nothing that follows from it may reach anybody: no dialog,
 * and no further request, which would go out under another name.
 */
export function getStaffShift(): number {
  return shift;
}

/** The server or this phone has told who is signed in. */
export function nameStaff(accountId: string): void {
  if (staff !== null && staff !== accountId) shift += 1;
  staff = accountId;
  isAway = false;
  for (const goOn of waiting.splice(0)) goOn();
}

const waiting: (() => void)[] = [];

/** Completes at once while a session lasts. Whoever stands at the sign-in screen after it has run out may be somebody else. */
export function whenStaffKnown(): Promise<void> {
  return new Promise((resolve) => {
    if (isAway) waiting.push(resolve);
    else resolve();
  });
}

/** The server refused the session. */
export function invalidateStaffSession(): void {
  if (invalid) return;
  invalid = true;
  isAway = true;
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
  staff = null;
  isAway = true;
  shift += 1;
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
