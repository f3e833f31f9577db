export type RefreshTask = () => unknown;

/** Starts all tasks at once and waits for every one of them; it never fails itself. */
export async function runRefreshTasks(tasks: readonly RefreshTask[]): Promise<{ ok: boolean; failures: number }> {
  const outcomes = await Promise.allSettled(tasks.map(async (task) => task()));
  const failures = outcomes.filter((outcome) => outcome.status === "rejected").length;
  return { ok: failures === 0, failures };
}
