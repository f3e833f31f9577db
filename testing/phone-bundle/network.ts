/*
 * Carries the application's requests over node:http to the trial's server. A request is
 * constructed with the response it will fill: start resolves once the headers are in, and the body
 * goes on arriving behind a promise that the response's readers await. A counter shared by all
 * requests tells the rest of the trial whether one is still open.
 */
import { Buffer } from "node:buffer";
import { request as httpRequest, type IncomingMessage } from "node:http";
import { URL } from "node:url";

type RequestInit = { method: string; headers: [string, string][]; redirect: "follow" | "error" | "manual"; credentials: string };

// biome-ignore lint/suspicious/noExplicitAny: the base class comes from Expo's own stand-in for its native one
type AnyClass = new () => any;

type Received = { answer: IncomingMessage | null; body: Promise<Buffer>; url: string };

/**
 * Goes up when a request is sent and down when it closes, so it must never miss either.
 */
let waiting = 0;

/** Whether the application still waits for an answer. */
export const isAsking = () => waiting > 0;

/** The native side of `fetch`: every request of the application goes to the trial's server, or nowhere without a network. */
export function createFetchModule(SharedObject: AnyClass, server: { origin: string; isConnected: () => boolean }) {
  class NativeResponse extends SharedObject {
    /** One field alone: any other could hide one of the class that the application makes of this. */
    readonly received: Received = { answer: null, body: Promise.resolve(Buffer.alloc(0)), url: "" };
    get url() {
      return this.received.url;
    }
    get status() {
      return this.received.answer?.statusCode ?? -1;
    }
    get statusText() {
      return this.received.answer?.statusMessage ?? "";
    }
    get redirected() {
      return false;
    }
    get _rawHeaders(): [string, string][] {
      const raw = this.received.answer?.rawHeaders ?? [];
      // Node lists names and values in turn: [a, 1, b, 2] becomes [[a, 1], [b, 2]]. The pair sits
      // in one more array because flatMap takes one level away. Repeated headers stay apart.
      return raw.flatMap((name, index) => (index % 2 ? [] : [[name, raw[index + 1]!] as [string, string]]));
    }
    async startStreaming() {
      return new Uint8Array(await this.received.body);
    }
    cancelStreaming() {}
    async arrayBuffer() {
      return new Uint8Array(await this.received.body).buffer;
    }
    async text() {
      return (await this.received.body).toString("utf8");
    }
  }

  class NativeRequest extends SharedObject {
    private sending: ReturnType<typeof httpRequest> | null = null;
    constructor(private readonly response: NativeResponse) {
      super();
    }
    async start(url: string, { method, headers, redirect }: RequestInit, body: Uint8Array | null) {
      if (!server.isConnected()) throw new Error("The Internet connection appears to be offline.");
      // Only the path and the query are kept, so the host that the application names is never
      // contacted.
      const { pathname, search } = new URL(url);
      // Counted after the two steps that may throw, since no close event would take the count back
      // for them.
      waiting += 1;
      const answer = await new Promise<IncomingMessage>((resolve, reject) => {
        this.sending = httpRequest(server.origin + pathname + search, { method, headers: Object.fromEntries(headers) }, resolve);
        // Close follows an error or a cancellation as well as a full answer, so the count falls
        // once in each case.
        this.sending.on("close", () => {
          waiting -= 1;
        });
        this.sending.on("error", reject);
        this.sending.end(body ?? undefined);
      });
      if (redirect === "error" && answer.headers.location) throw new Error("Redirect is not allowed when redirect mode is 'error'");
      const parts: Buffer[] = [];
      const whole = new Promise<Buffer>((resolve, reject) => {
        answer.on("data", (part) => parts.push(part));
        answer.on("end", () => resolve(Buffer.concat(parts)));
        answer.on("error", reject);
      });
      // The body may fail before somebody reads it, and the phone reports unhandled rejections as
      // failures. Whoever awaits whole still gets the error.
      whole.catch(() => undefined);
      Object.assign(this.response.received, { answer, body: whole, url });
    }
    cancel() {
      this.sending?.destroy(new Error("The request was cancelled."));
    }
  }
  return { NativeRequest, NativeResponse };
}
