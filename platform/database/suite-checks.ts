/** A rule that every form of an adapter keeps, checked wherever that form runs: under Node, in a browser, on the phones' runtime. */
export type Rule<Adapter> = { rule: string; check: (adapter: Adapter) => Promise<void> };

export function equal(actual: unknown, expected: unknown): void {
  const [got, wanted] = [actual, expected].map(textOf);
  if (got !== wanted) throw new Error(`Expected ${wanted}, got ${got}`);
}

export async function fails(work: Promise<unknown>, words: string): Promise<void> {
  const message = await work.then(
    () => null,
    (failure) => String(failure?.message),
  );
  if (message === null) throw new Error(`Expected a failure with "${words}"`);
  if (!message.includes(words)) throw new Error(`Expected a failure with "${words}", got "${message}"`);
}

function textOf(value: unknown): string {
  return JSON.stringify(value, (_key, inner) => (inner instanceof Uint8Array ? { bytes: [...inner] } : inner));
}
