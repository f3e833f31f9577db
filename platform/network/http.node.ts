import { throwNoAnswer } from "./no-answer";

/**
 * Keyed by origin, a space and the cookie's name.
 */
const cookies = new Map<string, string>();

/** As in `http.web.ts`: keeps the cookies of each origin and names the origin, as a browser does. */
export async function sendHttp(request: string | URL | Request, init: RequestInit = {}): Promise<Response> {
  const { origin } = new URL(request instanceof Request ? request.url : request);
  const headers = new Headers(init.headers ?? (request instanceof Request ? request.headers : undefined));
  headers.set("origin", origin);
  // The space ends the origin: without it, port 300 would also get the cookies of port 3000.
  const kept = [...cookies].filter(([key]) => key.startsWith(`${origin} `)).map(([key, value]) => `${key.slice(origin.length + 1)}=${value}`);
  if (kept.length > 0) headers.set("cookie", kept.join("; "));
  const response = await fetch(request, { ...init, headers, redirect: "error" }).catch(throwNoAnswer);
  for (const line of response.headers.getSetCookie()) {
    // The value runs to the first semicolon and may hold equals signs: `a=b=c; Path=/` gives `a`
    // and `b=c`.
    const [, name, value] = line.match(/^([^=]+)=([^;]*)/) ?? [];
    if (!name) continue;
    if (/;\s*max-age=0/i.test(line)) cookies.delete(`${origin} ${name}`);
    else cookies.set(`${origin} ${name}`, value ?? "");
  }
  return response;
}
