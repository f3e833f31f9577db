import { NoAnswerError, throwNoAnswer } from "@/platform/network/no-answer";
import { noteAnswer, noteNoAnswer } from "@/platform/network/silent-connection";
import { fieldsOf, parseJson } from "./fields-of";

export const rpcPath = "/api/v1/rpc";

export type Send = (request: string | URL | Request, init?: RequestInit) => Promise<Response>;

/** Something between phone and server answered in its place: a portal, a firewall, a gateway. */
export class ForeignAnswerError extends NoAnswerError {}

const isDone = (body: unknown): boolean => fieldsOf(body).success === true;
const hasId = (body: unknown): boolean => typeof fieldsOf(body).id === "string";
/** What else it says is the service's own affair: a network's empty record says nothing. */
const saysSomething = (body: unknown): boolean => Object.keys(fieldsOf(body)).length > 0;
const namesUser = (body: unknown): boolean => hasId(fieldsOf(body).user);

/** The status alone says it, and the answer may be empty: only a network's own page is none. */
const isNoPage = (_body: unknown, { headers }: Response): boolean => !/html/i.test(headers.get("content-type") ?? "");
/** Nor is its empty record, where a list tells afterwards what has come: it does so as well for a server that answers with one. */
const isNoBlank = (body: unknown, response: Response): boolean => isNoPage(body, response) && JSON.stringify(body) !== "{}";

/** How a success reads, by the end of its address. An address without a line here never succeeds. */
const SUCCESSES: Readonly<Record<string, (body: unknown, response: Response) => boolean>> = {
  "/get-session": (body) => body === null || namesUser(body),
  "/send-verification-otp": isDone,
  "/sign-in/email-otp": namesUser,
  "/sign-in/social": namesUser,
  "/sign-out": isDone,
  "/legal-acceptance": isNoPage,
  "/invitations": saysSomething,
  "/owner-requests": isNoBlank,
  "/owner-requests/unblock": isNoBlank,
};

/**
 * The one judge of answers: it lets only the server's own pass, which have the form that belongs to the address. All else
 * is "no answer", whatever its status. A portal's `{}` would pass for a save that has landed, and a firewall's 403 for ended
 * access, which wipes the gym's copy with all unsent saves.
 */
export function serverAnswers(send: Send): Send {
  const ask: Send = async (request, init) => {
    const response = await send(request, init);
    const { pathname } = new URL(addressOf(request));
    // Read once and handed on as text: phones are slow to copy a response.
    const text = isJson(response) ? await response.text().catch(throwNoAnswer) : "";
    const body = parseJson(text);
    const isOwn = response.ok ? isSuccess(response, pathname, body) : isRefusal(response, body, isProcedure(pathname));
    // Some statuses admit no body at all, not even an empty one.
    if (isOwn) return new Response(text || null, response);
    throw new ForeignAnswerError(`Something else answered with ${response.status}`);
  };
  return async (request, init) => {
    try {
      const response = await ask(request, init);
      noteAnswer(addressOf(request));
      return response;
    } catch (failure) {
      noteNoAnswer(addressOf(request));
      throw failure;
    }
  };
}

const addressOf = (request: string | URL | Request): string => (request instanceof Request ? request.url : String(request));

const isJson = ({ headers }: Response): boolean => /^application\/json\b/i.test(headers.get("content-type") ?? "");

const isProcedure = (pathname: string): boolean => pathname.startsWith(`${rpcPath}/`);

/** Every procedure gives a record or a list, wrapped in `json`. */
function isSuccess(response: Response, pathname: string, body: unknown): boolean {
  if (isProcedure(pathname)) return typeof (fieldsOf(body).json ?? "") === "object";
  return Object.entries(SUCCESSES).some(([end, isForm]) => pathname.endsWith(end) && isForm(body, response));
}

/** Procedures wrap the record in `json` and repeat the status in it; all others answer with the record itself. */
function isRefusal({ status, headers }: Response, body: unknown, ofProcedure: boolean): boolean {
  // The sign-in service's limit on requests has no code.
  if (!ofProcedure && status === 429 && headers.has("x-retry-after")) return true;
  const record = fieldsOf(ofProcedure ? fieldsOf(body).json : body);
  return typeof record.code === "string" && typeof record.message === "string" && (!ofProcedure || record.status === status);
}
