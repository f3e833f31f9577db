const ASKED_WITHIN_MS = 10 * 60_000;
const ASKED_AT_MOST = 5;

/** The sign-in codes that were asked for. Instead of sending an e-mail, the server tells each code on the terminal. */
export class SentCodes {
  private readonly last = new Map<string, string>();
  private readonly asked = new Map<string, number[]>();

  constructor(private readonly announce: (line: string) => void) {}

  send(email: string, code: string): void {
    this.last.set(email, code);
    this.announce(`Sign-in code for ${email}: ${code}`);
  }

  lastFor(email: string): string | null {
    return this.last.get(normalized(email)) ?? null;
  }

  /** Counts a request for a code; false when there were too many that nobody used. Unknown addresses count like known ones. */
  mayAsk(email: string, time: number): boolean {
    const recent = (this.asked.get(normalized(email)) ?? []).filter((at) => Math.abs(time - at) < ASKED_WITHIN_MS);
    if (recent.length >= ASKED_AT_MOST) return false;
    this.asked.set(normalized(email), [...recent, time]);
    return true;
  }

  used(email: string): void {
    this.asked.delete(normalized(email));
  }

  clear(): void {
    this.last.clear();
    this.asked.clear();
  }
}

function normalized(email: string): string {
  return email.trim().toLowerCase();
}
