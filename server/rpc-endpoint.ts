/*
 * Turns an HTTP request to a procedure's address into a call of that procedure. While the module
 * loads, the contract is walked once, and each declared procedure is paired with its
 * implementation, if there is one, and put into `endpoints`. A request then passes the checks of
 * `answerRpc`, goes through the library's handler and reaches `answerEndpoint`, which builds the
 * call with its account and gym inside one store write. Errors from the checks are put into the
 * protocol's form by `errorResponse`.
 */
import { ORPCError } from "@orpc/client";
import { StandardRPCJsonSerializer, StandardRPCSerializer } from "@orpc/client/standard";
import { type AnyContractProcedure, isContractProcedure } from "@orpc/contract";
import { os } from "@orpc/server";
import { RPCHandler } from "@orpc/server/fetch";
import { contract } from "@/contracts/contract";
import { answerCall } from "@/server/calls/answer-call";
import { type AccountCall, gymCall } from "@/server/calls/call";
import { type AnyProcedure, isProcedure, type ProcedureTree } from "@/server/calls/family";
import { SeededRandom } from "@/server/calls/seeded-random";
import type { Service } from "@/server/calls/service";
import { createGym } from "@/server/sample/create-gym";
import { accountOfSession } from "@/server/sign-in/session-cookie";
import { fileLink } from "@/server/store/files";
import { Records } from "@/server/store/records";
import { Refusal, refuse } from "@/server/store/refusal";
import { families } from "./families";

export const RPC_PATH = "/api/v1/rpc";

type Endpoint = { path: string; declaration: AnyContractProcedure; procedure: AnyProcedure | undefined; forAccounts: boolean };
type Context = { service: Service; headers: Headers };
type RouterNode = { [key: string]: RouterNode | ReturnType<typeof routed> };

/**
 * Has to stand above `handler`: building the router fills this map, and a const can't be used
 * before its own line has run.
 */
const endpoints = new Map<string, Endpoint>();
/**
 * The library's own check of GET is off; `answerRpc` compares the method with the declaration in
 * both directions.
 */
const handler = new RPCHandler(routerBelow(contract, []), { strictGetMethodPluginEnabled: false });

/**
 * "/api/v1/rpc/supplierFinance/bills/list" becomes "supplierFinance.bills.list". Nothing is
 * decoded, so a malformed escape simply matches no endpoint.
 */
export function procedurePath(url: string): string {
  return new URL(url).pathname.slice(RPC_PATH.length + 1).replaceAll("/", ".");
}

/** Answers one request to the procedures, always in the protocol's own form. */
export async function answerRpc(request: Request, service: Service): Promise<Response> {
  try {
    const endpoint = endpoints.get(procedurePath(request.url));
    if (request.headers.get("expo-origin") !== "tovrek://") refuse(400, "the application's origin header is missing");
    if (!endpoint) refuse(404, "unknown procedure");
    // The library would let a POST pass where GET is declared, and a caller with a wrong method table would go unnoticed.
    const method = endpoint.declaration["~orpc"].route.method === "GET" ? "GET" : "POST";
    if (request.method !== method) throw new Refusal(405, `this procedure is called by ${method}`);
    // Before the input is read: whatever a signed-out phone sends, the answer is 401.
    accountOfSession(service, request.headers);
    const { response } = await handler.handle(request, { prefix: RPC_PATH, context: { service, headers: request.headers } });
    return response ?? refuse(404, "unknown procedure");
  } catch (error) {
    return errorResponse(error);
  }
}

/** A refusal in the protocol's form, for what goes wrong before a procedure is reached. */
export function errorResponse(error: unknown): Response {
  // An ORPCError keeps its own status and message. Whatever else was thrown becomes a plain 500,
  // and the original goes to the log alone, so its details don't reach the caller.
  const refusal = error instanceof ORPCError ? error : new ORPCError("INTERNAL_SERVER_ERROR");
  if (refusal !== error) console.error(error);
  const serializer = new StandardRPCSerializer(new StandardRPCJsonSerializer());
  return Response.json(serializer.serialize(refusal.toJSON()), { status: refusal.status });
}

function answerEndpoint({ path, declaration, procedure, forAccounts }: Endpoint, { service, headers }: Context, input: unknown): unknown {
  // This comes before the gym header is read, so a procedure that isn't offered is 404 even
  // without a gym.
  if (!procedure) refuse(404, "this procedure is not offered");
  return service.store.write(() => {
    const call = accountCall(service, headers);
    const caller = forAccounts ? call : gymCall(call, gymOf(headers, path));
    return answerCall({ path, declaration, procedure, call: caller, input });
  });
}

function accountCall(service: Service, headers: Headers): AccountCall {
  const records = new Records(service.store, null);
  const now = service.clock.now;
  return {
    records,
    account: accountOfSession(service, headers),
    now,
    offersGoogle: service.googleClientIds.length > 0,
    createGym: (owner, details) => createGym({ records, owner, details, createdAt: now, now, random: new SeededRandom(Math.floor(Math.random() * 2 ** 32)) }),
    fileUrl: (gymId, fileId) => {
      const { path, expires } = fileLink(service.store, { gymId, fileId, time: service.clock.time });
      // The host comes from the request, so the link points to the address at which the caller
      // reached the server.
      return { url: `http://${headers.get("host")}${path}`, expires };
    },
  };
}

/**
 * An empty header counts as missing, because `||` passes over it as well.
 */
function gymOf(headers: Headers, path: string): string {
  // A 403 would tell the phone to wipe its copy of the gym.
  return headers.get("x-tovrek-business-id")?.toLowerCase() || refuse(path === "staffSync.pull" ? 400 : 403, "business selection required");
}

function routerBelow(node: object, keys: readonly string[]): RouterNode {
  return Object.fromEntries(
    Object.entries(node).map(([key, child]) => {
      const path = [...keys, key];
      return [key, isContractProcedure(child) ? routed(child, path) : routerBelow(child, path)];
    }),
  );
}

function routed(declaration: AnyContractProcedure, keys: readonly string[]) {
  const path = keys.join(".");
  const family = families.find((candidate) => candidate.key === keys[0]);
  let node: ProcedureTree | undefined = family?.procedures;
  // Walks "supplierFinance.bills.list" through `bills` to `list`. An unknown name, or a procedure
  // met too early, leaves undefined for the rest of the way.
  for (const key of keys.slice(1)) node = node && !isProcedure(node) ? node[key] : undefined;
  const endpoint = { path, declaration, procedure: isProcedure(node) ? node : undefined, forAccounts: family?.forAccounts ?? false };
  endpoints.set(path, endpoint);
  return os.$context<Context>().handler(({ context, input }) => {
    try {
      return answerEndpoint(endpoint, context, input);
    } catch (error) {
      // An ORPCError is an answer meant for the caller; other errors are logged with the path of
      // the procedure. Both are thrown on, for the library to answer.
      if (!(error instanceof ORPCError)) console.error(`${path} failed`, error);
      throw error;
    }
  });
}
