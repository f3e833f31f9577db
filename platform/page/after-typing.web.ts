/** A browser draws what a key has changed before it tells of the next one. */
export function useAfterTyping(act: () => void): () => void {
  return act;
}
