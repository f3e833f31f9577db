export type LoggedCall = { path: string; method: string; requestKey: string | null; status: number | null };

/** The procedure calls since the last reset, in the order in which they came; the status is null while one is unanswered. */
export class CallLog {
  private calls: LoggedCall[] = [];

  add(call: LoggedCall): LoggedCall {
    this.calls.push(call);
    return call;
  }

  all(): readonly LoggedCall[] {
    return this.calls;
  }

  clear(): void {
    this.calls = [];
  }
}
