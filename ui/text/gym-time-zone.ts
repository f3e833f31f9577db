let inFront: string | undefined;

/** The time zone of the gym in front, whose clocks tell days and times wherever the phone is. The phone's own stand in until it is known. */
export function gymTimeZone(): string | undefined {
  return inFront;
}

export function setGymTimeZone(timeZone: string | undefined): void {
  inFront = timeZone;
}
