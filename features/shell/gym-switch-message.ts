/** What to say before another gym is selected; null when nothing waits on this phone. `unsent` is null when it could not be counted. */
export function gymSwitchMessage(unsent: number | null): string | null {
  if (unsent === 0) return null;
  const waiting = unsent === null ? "This phone may hold saves that were never sent." : `This phone holds ${unsent} unsent ${unsent === 1 ? "save" : "saves"}.`;
  return `${waiting} Unsent saves wait on this phone and are sent when their gym is opened again.`;
}
