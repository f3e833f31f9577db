const holders: (() => boolean)[] = [];

/** For a module that has saves in memory alone: under way, or unclear and to be repeated as the same request. */
export function tellOfHeldSaves(holdsAny: () => boolean): void {
  holders.push(holdsAny);
}

/** Whether a save would be lost if the application began anew now. */
export function areSavesHeld(): boolean {
  return holders.some((holdsAny) => holdsAny());
}
