/*
 * Sends each request to the trial controls, the web application or the service's interface, and
 * marks each answer as to be sent whole, half or not at all. Calls to the interface may be logged,
 * and then meet the fault that a trial has ordered for their path, if there is one. The real
 * answer is passed on as a function, so a fault can leave the work undone, have it done and hide
 * the result, or have it done twice.
 */
import { setTimeout as wait } from "node:timers/promises";
import { ORPCError } from "@orpc/client";
import { SERVER_ERROR_STATUS } from "@/contracts/fields/declare";
import type { Fault } from "@/server/calls/faults";
import type { Service } from "@/server/calls/service";
import { answerRest } from "@/server/rest/rest-calls";
import { answerFile } from "@/server/rest/signed-files";
import { FILES_PATH } from "@/server/store/files";
import { answerTrial } from "@/server/trial/controls";
import type { Answer } from "./http-messages";
import { answerRpc, errorResponse, procedurePath, RPC_PATH } from "./rpc-endpoint";

const API = "/api/v1/";
/** All that the application asks of the sign-in library, which by itself would also answer under many others. */
const SIGN_IN = ["get-session", "sign-out", "email-otp/send-verification-otp", "sign-in/email-otp", "sign-in/social"].map((path) => `${API}auth/${path}`);
const SIGN_IN_PAGE = "<!doctype html><title>Guest network</title><p>Sign in to use this network.</p>";

type Roads = {
  service: Service;
  signIn: (request: Request) => Promise<Response>;
  /**
   * Null where no web application is served; its paths then get a 404.
   */
  webFile: ((request: Request) => Response) | null;
  /** Whether this caller may use the trial controls. */
  mayTry: boolean;
  /** The records that were there when the request came. */
  generation: number;
};

/** Finds who answers a request, and lets go wrong what a trial asked for. */
export async function answerRequest(request: Request, roads: Roads): Promise<Answer> {
  const { pathname } = new URL(request.url);
  // Who may not use the controls gets the same 404 as for a path that nobody answers.
  if (pathname.startsWith("/trial/")) return whole(roads.mayTry ? await answerTrial(request, roads.service) : notFound());
  if (!pathname.startsWith("/api/")) return whole(roads.webFile?.(request) ?? notFound());

  const isProcedure = pathname.startsWith(`${RPC_PATH}/`);
  // For a path outside the procedures the prefix is cut off: "/api/v1/auth/get-session" becomes
  // "auth/get-session".
  const path = isProcedure ? procedurePath(request.url) : pathname.slice(API.length);
  // After a reset nothing remembers its key: it would be recorded in a gym that it was not meant for.
  const answer = async () => (roads.service.store.generation === roads.generation ? answerApi(request.clone(), roads) : gone());
  const logged = isProcedure ? await roads.service.calls?.add(path, request) : null;
  const fault = roads.service.faults.take(path, isProcedure);
  const result = fault ? await answerWrongly(fault, answer, () => refusedBy(fault, isProcedure)) : whole(await answer());
  // With "no-answer" the service did no work, and the empty response with its status 200 would
  // mislead in the log. A lost or cut answer keeps its status, because the work was done.
  if (logged && fault?.kind !== "no-answer") logged.status = result.response.status;
  return result;
}

async function answerApi(request: Request, { service, signIn }: Roads): Promise<Response> {
  const { pathname } = new URL(request.url);
  if (pathname.startsWith(`${RPC_PATH}/`)) return answerRpc(request, service);
  if (pathname.startsWith(FILES_PATH)) return answerFile(request, service);
  // A sign-in path that is not in the list goes to answerRest like other paths.
  return SIGN_IN.includes(pathname) ? signIn(request) : answerRest(request, service);
}

async function answerWrongly(fault: Fault, answer: () => Promise<Response>, refusal: () => Response): Promise<Answer> {
  switch (fault.kind) {
    case "status":
      return whole(refusal());
    // Unlike "status", this does the work first: the caller hears of a failure though the records
    // may have changed.
    case "late-status":
      await answer();
      return whole(refusal());
    case "no-answer":
      return { response: new Response(), sent: "nothing" };
    case "page":
      return whole(new Response(SIGN_IN_PAGE, { status: fault.status, headers: { "content-type": "text/html" } }));
    case "blank":
      return whole(Response.json({}));
    case "lost-answer":
      return { response: await answer(), sent: "nothing" };
    case "cut-answer":
      return { response: await answer(), sent: "half" };
    // Each run reads a clone of the request, since a body can be read only once.
    case "twice":
      await answer();
      return whole(await answer());
    case "delay":
      await wait(fault.ms ?? 1000);
      return whole(await answer());
  }
}

function refusedBy({ status = 500, code, error }: Fault, isProcedure: boolean): Response {
  // Finds the name that belongs to the status. A status without a name is still sent as it is,
  // under the general name.
  const known = Object.entries(SERVER_ERROR_STATUS).find(([, candidate]) => candidate === status)?.[0] ?? "INTERNAL_SERVER_ERROR";
  const message = error ?? "refused for a trial";
  if (!isProcedure) return Response.json({ code: code ?? known, message, error: message }, { status });
  return errorResponse(new ORPCError(code ?? known, { status, message, data: error ? { error } : undefined }));
}

const whole = (response: Response): Answer => ({ response, sent: "whole" });
const gone = () => new Response("The gym was made anew meanwhile.", { status: 410 });
const notFound = () => new Response("Not found", { status: 404 });
