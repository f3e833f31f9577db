/**
 * - status: refused with a status, before anything happens
 * - late-status: the same, after the write has landed
 * - no-answer: the connection is cut before anything happens
 * - lost-answer: the connection is cut after the write has landed
 * - cut-answer: the same, in the middle of the answer
 * - delay: handled some time later
 * - twice: the request arrives twice, as over a bad network
 * - page: a page of the network stands in place of the answer, with this status or 200
 * - blank: an empty record stands there, as some networks answer whatever is asked
 */
export const FAULT_KINDS = ["status", "late-status", "no-answer", "lost-answer", "cut-answer", "delay", "twice", "page", "blank"] as const;

export type Fault = {
  /** A procedure, "*" for every one, or another call by its path below /api/v1 ("legal-acceptance", "auth/sign-out"). */
  path: string;
  kind: (typeof FAULT_KINDS)[number];
  times: number;
  status?: number;
  code?: string;
  /** The reason of the refusal. */
  error?: string;
  ms?: number;
};

/** What goes wrong with the next calls, on purpose. */
export class Faults {
  private waiting: Fault[] = [];

  add(fault: Fault): void {
    this.waiting.push({ ...fault });
  }

  all(): readonly Fault[] {
    return this.waiting;
  }

  clear(): void {
    this.waiting = [];
  }

  /** The fault that this call meets; it counts as used. */
  take(path: string, isProcedure: boolean): Fault | undefined {
    const fault = this.waiting.find((candidate) => candidate.path === path || (isProcedure && candidate.path === "*"));
    if (fault && --fault.times <= 0) this.waiting.splice(this.waiting.indexOf(fault), 1);
    return fault;
  }
}
