import type { IncomingMessage, ServerResponse } from "node:http";

const LARGEST_BODY = 16 * 1024 * 1024;

/** An answer, and how much of it the caller gets to see. */
export type Answer = { response: Response; sent: "whole" | "half" | "nothing" };

/** The request, or the refusal of what can be none. */
export async function readRequest(incoming: IncomingMessage): Promise<Request | Response> {
  const headers = new Headers();
  for (const [name, value] of Object.entries(incoming.headers)) for (const entry of [value ?? []].flat()) headers.append(name, entry);
  const method = incoming.method ?? "GET";
  const url = URL.parse(`http://${incoming.headers.host ?? "localhost"}${incoming.url ?? "/"}`);
  if (method === "TRACE") return new Response("This method is not offered.", { status: 405 });
  // "user@host" would be an address with a sign-in, and no request can have that.
  if (!url || url.username || url.password) return new Response("The address is malformed.", { status: 400 });
  const body = method === "GET" || method === "HEAD" ? undefined : await readBody(incoming);
  return body === null ? new Response("The request is too large.", { status: 413 }) : new Request(url, { method, headers, body });
}

async function readBody(incoming: IncomingMessage): Promise<Uint8Array<ArrayBuffer> | null> {
  const chunks: Buffer[] = [];
  let size = 0;
  // What is too large is read to its end all the same: a caller that is still sending would not hear the refusal.
  for await (const chunk of incoming) {
    size += chunk.length;
    if (size <= LARGEST_BODY) chunks.push(chunk);
  }
  return size <= LARGEST_BODY ? new Uint8Array(Buffer.concat(chunks)) : null;
}

export async function sendAnswer(outgoing: ServerResponse, { response, sent }: Answer): Promise<void> {
  if (sent === "nothing") return void outgoing.destroy();
  const body = Buffer.from(await response.arrayBuffer());
  for (const [name, value] of response.headers) if (name !== "set-cookie") outgoing.setHeader(name, value);
  const cookies = response.headers.getSetCookie();
  if (cookies.length > 0) outgoing.setHeader("set-cookie", cookies);
  if (response.status !== 304) outgoing.setHeader("content-length", body.length);
  outgoing.writeHead(response.status);
  if (sent === "whole") outgoing.end(body);
  else outgoing.write(body.subarray(0, Math.floor(body.length / 2)), () => outgoing.destroy());
}
