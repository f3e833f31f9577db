import { createORPCClient, ORPCError } from "@orpc/client";
import { RPCLink } from "@orpc/client/fetch";
import type { ContractRouterClient } from "@orpc/contract";
import type { Contract } from "@/contracts/contract";
import { contractMethod, isSave } from "@/contracts/contract-method";
import { sendHttp } from "@/platform/network/http";
import { NoAnswerError, throwNoAnswer } from "@/platform/network/no-answer";
import { askTwice } from "./ask-twice";
import { fieldsOf, textOf } from "./fields-of";
import { noteSave, type SaveBatch } from "./saves";
import { rpcPath, type Send, serverAnswers } from "./server-answers";
import { confirmStaffSession, getStaffSessionEpoch, getStaffShift, invalidateStaffSession } from "./session-epoch";
import { staffAuth, staffAuthClient, staffNativeOrigin, staffNativeOriginHeader } from "./staff-auth";
import { sendUnderKey } from "./unanswered-saves";

export const businessHeaderName = "x-tovrek-business-id";

/** Longer calls turn into a POST, which a procedure declared as GET refuses; the cursor of a pull alone may have 4,096 characters. */
const LONGEST_ADDRESS = 14_000;

export type ApiClient = ContractRouterClient<Contract>;

type StaffApi = {
  /** Procedures of the account, without a gym. */
  base: ApiClient;
  /**
   * Procedures of one gym, for the shift in which it is asked for, or in which the batch began; without a batch the same id gives the
   * same client until the next one.
   */
  forBusiness: (businessId: string, batch?: SaveBatch) => ApiClient;
};

type CookieSource = () => Promise<string | null | undefined>;

export function createStaffApi(apiOrigin: string, readCookie: CookieSource, send: Send = sendHttp): StaffApi {
  const clients = new Map<string, ApiClient>();
  let shift = getStaffShift();
  const create = (businessId: string, ofShift: number, batch?: SaveBatch) =>
    createApiClient(apiOrigin, () => businessHeaders(businessId), createStaffTransport(readCookie, send, ofShift), batch);
  return {
    base: createApiClient(apiOrigin, undefined, createStaffTransport(readCookie, send)),
    forBusiness(businessId, batch) {
      if (batch) return create(businessId, batch.shift, batch);
      if (shift !== getStaffShift()) clients.clear();
      shift = getStaffShift();
      const client = clients.get(businessId) ?? create(businessId, shift);
      clients.set(businessId, client);
      return client;
    },
  };
}

/** A refused call fails with the server's `code`, `status`, `message` and `data`; one without an answer with none of them. */
export function createApiClient(apiOrigin: string, headers: (() => Record<string, string>) | undefined, transport: Send, batch?: SaveBatch): ApiClient {
  const link = new RPCLink({
    url: apiOrigin + rpcPath,
    headers: () => headers?.() ?? {},
    method: (_options, path) => contractMethod(path),
    maxUrlLength: LONGEST_ADDRESS,
    fetch: transport,
  });
  return createORPCClient({
    call: (path, input, options) => {
      const call = () =>
        link.call(path, input, options).catch((failure) => {
          if (failure instanceof ORPCError) throw failure;
          throwNoAnswer(failure);
        });
      if (process.env.NODE_ENV === "development" && isSave(path) && !batch) tellOfLoop(path.join("."));
      const send = isSave(path) ? () => noteSave(call, batch) : call;
      const { requestKey, idempotencyKey } = fieldsOf(input);
      const key = textOf(requestKey ?? idempotencyKey);
      // Whoever sends a batch keeps account of its saves.
      return key && !batch ? sendUnderKey(key, send) : send();
    },
  });
}

let row = { path: "", at: 0, length: 0 };

/** A live read that counts as a save would be read again after each of its own answers. */
function tellOfLoop(path: string): void {
  const at = performance.now();
  row = { path, at, length: path === row.path && at - row.at < 200 ? row.length + 1 : 1 };
  if (row.length !== 20) return;
  console.error(
    `${path} is sent again and again, as a save. If a live read sends it, declare it as GET or with changesNothingShown: true, and name it in contracts/contract-method.ts.`,
  );
}

export function businessHeaders(businessId: unknown): Record<string, string> {
  return typeof businessId === "string" && businessId ? { [businessHeaderName]: businessId } : {};
}

/** The application's client; null when live staff sign-in is disabled in this build. */
export const staffApi: StaffApi | null = staffAuth.enabled && staffAuthClient ? createStaffApi(staffAuth.apiOrigin, staffAuthClient.getCookie) : null;

/** Sends one of the few requests outside the contract and gives back any answer of the server, a refusal too; fails only without one. */
export async function staffRest(path: string, request: RequestInit = {}): Promise<Response> {
  if (!staffAuth.enabled || !staffAuthClient) throw new Error("Live staff sign-in is unavailable in this build.");
  const { apiOrigin } = staffAuth;
  const send = createStaffTransport(staffAuthClient.getCookie, sendHttp);
  const call = () => send(apiOrigin + path, request);
  return (request.method ?? "GET") === "GET" ? call() : noteSave(call);
}

/**
 * Puts origin and cookie on a request and tells the session epoch what the answer says about the session. A request belongs to one
 * shift, that of its client or the one in which it begins: in the next one it is not sent, and its answer does not arrive.
 */
function createStaffTransport(readCookie: CookieSource, sendAnywhere: Send, ofShift?: number): Send {
  const send = serverAnswers(sendAnywhere);
  return async (request, init = {}) => {
    const shift = ofShift ?? getStaffShift();
    const epoch = getStaffSessionEpoch();
    const requireShift = () => {
      if (shift !== getStaffShift()) throw new NoAnswerError("Whoever asked has signed out");
    };
    const headers = new Headers(init.headers ?? (request instanceof Request ? request.headers : undefined));
    headers.set(staffNativeOriginHeader, staffNativeOrigin);
    // Without a readable cookie the server decides whether the call needs one.
    const cookie = await readCookie().catch(() => null);
    if (cookie) headers.set("cookie", cookie);
    const ask = async () => {
      requireShift();
      return send(request, { ...init, headers });
    };
    const response = await (isRepeatable(request, init) ? askTwice(ask) : ask());
    requireShift();
    // An answer that a change of the session has overtaken says nothing about the new one.
    if (epoch !== getStaffSessionEpoch()) return response;
    if (response.status === 401) invalidateStaffSession();
    else if (response.ok) confirmStaffSession();
    return response;
  };
}

/** The sync of this phone's copy has pauses of its own. */
function isRepeatable(request: string | URL | Request, init: RequestInit): boolean {
  const { method, url } = request instanceof Request ? request : { method: "GET", url: String(request) };
  return (init.method ?? method) === "GET" && !url.includes(`${rpcPath}/staffSync/`);
}
