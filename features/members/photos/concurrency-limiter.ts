type RunLimited = <Result>(job: () => Promise<Result>) => Promise<Result>;

/** Jobs wait their turn in order, and at most `limit` run at once. */
export function createConcurrencyLimiter(limit: number): RunLimited {
  const most = Math.max(1, Math.trunc(limit) || 1);
  const waiting: (() => void)[] = [];
  let running = 0;
  const startNext = () => {
    if (running >= most) return;
    const start = waiting.shift();
    if (!start) return;
    running += 1;
    start();
  };
  return async (job) => {
    const turn = new Promise<void>((resolve) => waiting.push(resolve));
    startNext();
    await turn;
    try {
      return await job();
    } finally {
      running -= 1;
      startNext();
    }
  };
}
