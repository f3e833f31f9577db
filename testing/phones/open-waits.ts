const open = new Set<{ what: string }>();

/** Does the work, and lets a trial that does not end tell that it waits for this. */
export async function noted<Result>(what: string, work: () => Promise<Result>): Promise<Result> {
  const wait = { what };
  open.add(wait);
  try {
    return await work();
  } finally {
    open.delete(wait);
  }
}

/** What this process waits for now. */
export function openWaits(): string[] {
  return [...open].map(({ what }) => what);
}
