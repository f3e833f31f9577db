import type { ChildProcess } from "node:child_process";
import { spawnGymServer } from "../../scripts/spawn-gym-server";
import { noted } from "./open-waits";

/** A fault that the server's trial controls make; see `server/calls/faults.ts`. */
type ServerFault = { path: string; kind: string; times?: number; status?: number; error?: string; ms?: number };

/** Every time of a trial counts from here, so that no real midnight falls into one. */
const START = "2031-03-05T06:30:00.000Z";

/** The local server in a process of its own, with its trial controls. */
export class GymServer {
  private startedAt = 0;
  private readonly cookies = new Map<string, Promise<string>>();

  private constructor(
    private readonly process: ChildProcess,
    readonly origin: string,
  ) {}

  static async start(): Promise<GymServer> {
    const { origin, child } = await spawnGymServer();
    return new GymServer(child, origin);
  }

  stop(): void {
    this.process.removeAllListeners("exit");
    this.process.kill();
  }

  /** The server's present time in milliseconds. */
  now(): number {
    return Date.parse(START) + Date.now() - this.startedAt;
  }

  /** The same time a day later. */
  async sleepUntilTomorrow(): Promise<void> {
    this.startedAt -= 86_400_000;
    await this.post("clock", { now: new Date(this.now()).toISOString() });
  }

  /** The sample gym anew; who is signed in stays so. */
  async reset(members: number): Promise<void> {
    await this.post("clock", { now: START });
    this.startedAt = Date.now();
    await this.post("reset", { members });
  }

  /** The cookie of the address's session, which outlives a reset. */
  signIn(email: string): Promise<string> {
    const known = this.cookies.get(email) ?? this.openSession(email);
    this.cookies.set(email, known);
    return known;
  }

  private async openSession(email: string): Promise<string> {
    const send = (path: string, body: object) =>
      fetch(`${this.origin}/api/v1/auth/${path}`, {
        method: "POST",
        headers: { "content-type": "application/json", "expo-origin": "tovrek://" },
        body: JSON.stringify(body),
      });
    await send("email-otp/send-verification-otp", { email, type: "sign-in" });
    const { code } = (await this.get(`code?email=${email}`)) as { code: string };
    const answer = await send("sign-in/email-otp", { email, otp: code });
    const cookie = answer.headers
      .getSetCookie()
      .map((line) => line.split(";")[0])
      .join("; ");
    if (!answer.ok || !cookie) throw new Error(`Signing in answered ${answer.status}: ${await answer.text()}`);
    return cookie;
  }

  /** A member pays online. */
  capture(amountMinor: number): Promise<unknown> {
    return this.post("capture", { amountMinor });
  }

  fail(fault: ServerFault): Promise<unknown> {
    return this.post("faults", fault);
  }

  /** Gives the faults that nothing has met. */
  async clearFaults(): Promise<ServerFault[]> {
    return ((await this.post("faults", {})) as { waiting: ServerFault[] }).waiting;
  }

  /** Who gets access back has a new assignment; who still has it keeps theirs. */
  async setAccess(email: string, ended: boolean): Promise<void> {
    const account = (await this.records<{ id: string; email: string }>("accounts")).find((one) => one.email === email);
    const assignments = await this.records<{ accountId: string; endedAt: string | null }>("staffAssignments");
    const hasEnded = assignments.findLast(({ accountId }) => accountId === account?.id)?.endedAt !== null;
    if (hasEnded !== ended) await this.post("access", { email, ended });
  }

  records<Record>(kind: string): Promise<Record[]> {
    return this.get(`records?kind=${kind}`) as Promise<Record[]>;
  }

  calls(): Promise<{ path: string; requestKey: string | null; status: number | null }[]> {
    return this.get("calls") as ReturnType<GymServer["calls"]>;
  }

  private async get(control: string): Promise<unknown> {
    return noted(`trial/${control}`, async () => read(await fetch(`${this.origin}/trial/${control}`)));
  }

  private async post(control: string, body: object): Promise<unknown> {
    return noted(`trial/${control}`, async () => read(await fetch(`${this.origin}/trial/${control}`, { method: "POST", body: JSON.stringify(body) })));
  }
}

async function read(answer: Response): Promise<unknown> {
  if (!answer.ok) throw new Error(`${answer.url} answered ${answer.status}: ${await answer.text()}`);
  return answer.json();
}
