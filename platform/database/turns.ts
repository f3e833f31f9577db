/** Lets one work at a time pass, in the order of the calls. A free passage costs no waiting. */
export class Turns {
  private taken = false;
  private readonly waiting: (() => void)[] = [];

  /** Nothing when the turn is free, otherwise what to wait for. Every turn taken must be left. */
  take(): Promise<void> | undefined {
    if (this.taken) return new Promise((resolve) => this.waiting.push(resolve));
    this.taken = true;
    return undefined;
  }

  leave(): void {
    const next = this.waiting.shift();
    if (next) next();
    else this.taken = false;
  }

  async run<Result>(work: () => Promise<Result>): Promise<Result> {
    await this.take();
    try {
      return await work();
    } finally {
      this.leave();
    }
  }
}
