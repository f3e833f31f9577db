import { NoAnswerError } from "@/platform/network/no-answer";
import { noteAnswer, noteNoAnswer } from "@/platform/network/silent-connection";
import { fieldsOf } from "./fields-of";

export const rpcPath = "/api/v1/rpc";

export type Send = (request: string | URL | Request, init?: RequestInit) => Promise<Response>;

/** Something between phone and server answered in its place: a portal, a firewall, a gateway. */
export class ForeignAnswerError extends NoAnswerError {}

/**
 * The one judge of answers: it lets only the server's own pass, that is JSON, and for a refusal its error record. All else
 * is "no answer", whatever its status. A portal's page would pass for a success that says nothing, and a firewall's 403 for
 * ended access, which wipes the gym's copy with all unsent saves.
 */
export function serverAnswers(send: Send): Send {
  const ask: Send = async (request, init) => {
    const response = await send(request, init);
    const isProcedure = new URL(request instanceof Request ? request.url : request).pathname.startsWith(`${rpcPath}/`);
    if (isJson(response) && (response.ok || (await isRefusal(response, isProcedure)))) return response;
    throw new ForeignAnswerError(`Something else answered with ${response.status}`);
  };
  return async (request, init) => {
    try {
      const response = await ask(request, init);
      noteAnswer();
      return response;
    } catch (failure) {
      noteNoAnswer();
      throw failure;
    }
  };
}

const isJson = ({ headers }: Response): boolean => /^application\/json\b/i.test(headers.get("content-type") ?? "");

/** Procedures wrap the record in `json` and repeat the status in it; all others answer with the record itself. */
async function isRefusal(response: Response, isProcedure: boolean): Promise<boolean> {
  // The sign-in service's limit on requests has no code.
  if (!isProcedure && response.status === 429 && response.headers.has("x-retry-after")) return true;
  const body: unknown = await response
    .clone()
    .json()
    .catch(() => null);
  const { code, message, status } = fieldsOf(isProcedure ? fieldsOf(body).json : body);
  return typeof code === "string" && typeof message === "string" && (!isProcedure || status === response.status);
}
