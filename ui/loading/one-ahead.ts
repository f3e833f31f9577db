/**
 * For reads that count only together. After a failure the one that failed goes ahead alone, and `all` of them follow once it is answered:
 * a server that is away is not asked for everything time and again.
 */
export function oneAhead() {
  let failed: (() => Promise<unknown>) | null = null;
  return {
    all<Answers>(read: () => Promise<Answers>): Promise<Answers> {
      if (!failed) return read();
      return failed().then(() => {
        failed = null;
        return read();
      });
    },
    one: <Answer>(read: () => Promise<Answer>): Promise<Answer> =>
      read().catch((error: unknown) => {
        failed ??= read;
        throw error;
      }),
  };
}

export type OneAhead = ReturnType<typeof oneAhead>;
