const listeners = new Set<() => void>();

/** Hears of every save that was queued, sent, refused or discarded, in whichever gym, and when a held payment is settled. Gives the function that ends it. */
export function subscribeOutboxChanges(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function noteOutboxChange(): void {
  for (const listener of [...listeners]) listener();
}
