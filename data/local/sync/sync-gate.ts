/** Runs one work at a time: who comes during a run gets that run's completion. */
export class SyncGate {
  private inflight: Promise<void> | null = null;

  get isRunning(): boolean {
    return this.inflight !== null;
  }

  run(work: () => Promise<void>): Promise<void> {
    if (this.inflight) return this.inflight;
    const completion = work().finally(() => {
      if (this.inflight === completion) this.inflight = null;
    });
    this.inflight = completion;
    return completion;
  }
}
