/** How far, in milliseconds, a phone's clock may run ahead before what it dates counts as the future. */
export const CLOCK_SKEW = 60_000;

/** The server's clock. It can be set to another time, from which it goes on ticking. */
export class Clock {
  private offset = 0;

  get time(): number {
    return Date.now() + this.offset;
  }

  /** The present instant as a text with milliseconds and "Z". */
  get now(): string {
    return new Date(this.time).toISOString();
  }

  set(instant: string | null): void {
    this.offset = instant === null ? 0 : Date.parse(instant) - Date.now();
  }
}
