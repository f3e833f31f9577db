/** Lets no other running copy of the application do work of this name meanwhile. A phone runs only one. */
export function withDeviceLock<Result>(_name: string, work: () => Promise<Result>): Promise<Result> {
  return work();
}

/** Completes when this copy may start: no other one is at work alone. */
export async function startBesideOthers(): Promise<void> {}

/** For a change that no other copy may live through: each of them ends first, and starts anew behind it. */
export function withoutOthers<Result>(work: () => Promise<Result>): Promise<Result> {
  return work();
}
