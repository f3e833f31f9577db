/** The last sign-in code of each address. Instead of sending an e-mail, the server tells it on the terminal. */
export class SentCodes {
  private readonly last = new Map<string, string>();

  constructor(private readonly announce: (line: string) => void) {}

  send(email: string, code: string): void {
    this.last.set(email.toLowerCase(), code);
    this.announce(`Sign-in code for ${email}: ${code}`);
  }

  lastFor(email: string): string | null {
    return this.last.get(email.trim().toLowerCase()) ?? null;
  }
}
