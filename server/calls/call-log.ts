type LoggedCall = { path: string; method: string; requestKey: string | null; status: number | null };

/** The procedure calls since the last reset, in the order in which they came; the status is null while one is unanswered. */
export class CallLog {
  private calls: LoggedCall[] = [];

  async add(path: string, request: Request): Promise<LoggedCall> {
    const call: LoggedCall = { path, method: request.method, requestKey: null, status: null };
    this.calls.push(call);
    call.requestKey = await requestKeyOf(request.clone());
    return call;
  }

  all(): readonly LoggedCall[] {
    return this.calls;
  }

  clear(): void {
    this.calls = [];
  }
}

async function requestKeyOf(request: Request): Promise<string | null> {
  const text = request.method === "GET" ? new URL(request.url).searchParams.get("data") : await request.text();
  try {
    const { requestKey, idempotencyKey } = JSON.parse(text || "{}").json ?? {};
    const key = requestKey ?? idempotencyKey;
    return typeof key === "string" ? key : null;
  } catch {
    return null;
  }
}
