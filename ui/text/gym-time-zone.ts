let inFront: string | undefined;
const listeners = new Set<() => void>();

/** The time zone of the gym in front, whose clocks tell days and times wherever the phone is. The phone's own stand in until it is known. */
export function gymTimeZone(): string | undefined {
  return inFront;
}

export function setGymTimeZone(timeZone: string | undefined): void {
  inFront = timeZone;
  for (const listener of listeners) listener();
}

/** Gives the function that ends it. */
export function subscribeGymTimeZone(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}
