export type Fault = {
  /** A procedure, or "*" for every one. */
  path: string;
  times: number;
} & (
  | { kind: "status"; status: number; code?: string; error?: string }
  | { kind: "delay"; ms: number }
  | { kind: "no-answer" | "lost-answer" | "cut-answer" | "twice" | "page" }
);

export type FaultKind = Fault["kind"];

/** What goes wrong with the next calls, on purpose. */
export class Faults {
  private waiting: Fault[] = [];

  add(fault: Fault): void {
    this.waiting.push({ ...fault });
  }

  clear(): void {
    this.waiting = [];
  }

  /** The fault that this call meets; it counts as used. */
  take(path: string): Fault | undefined {
    const fault = this.waiting.find((candidate) => candidate.path === path || candidate.path === "*");
    if (fault && --fault.times <= 0) this.waiting.splice(this.waiting.indexOf(fault), 1);
    return fault;
  }
}
