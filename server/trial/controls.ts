/*
 * Looks up a request's method and path in a table of controls, checks the input against the schema
 * of the entry and runs the entry inside one store write. Input comes from the query for GET and
 * from the JSON body otherwise. Refusals and malformed JSON become JSON answers with a status,
 * while other errors are thrown on to the caller. The check of the caller's headers stands apart
 * and works on the raw Node request.
 */
import type { IncomingMessage } from "node:http";
import * as v from "valibot";
import { instant, integerFrom } from "@/contracts/fields/fields";
import { FAULT_KINDS } from "@/server/calls/faults";
import type { Service } from "@/server/calls/service";
import { recordCapture } from "@/server/payments/gateway-captures";
import { sentCodes, sessions } from "@/server/records/accounts";
import { sampleGym } from "@/server/sample/sample-gym";
import { seedSample } from "@/server/sample/seed-sample";
import { Refusal, refuse } from "@/server/store/refusal";
import { secrets } from "@/server/store/secrets";
import { acceptInvitation } from "./accept-invitation";
import { setAccess } from "./end-access";

/** What would let its reader sign in as somebody else. */
const KEPT_BACK: readonly string[] = [secrets.name, sessions.name, sentCodes.name];

/**
 * Trimming and lowercasing come before the length check, so three spaces count as length zero and
 * fail.
 */
const email = v.pipe(v.string(), v.trim(), v.toLowerCase(), v.minLength(3));

/**
 * Strict, so a misspelt field is refused instead of ignored. Without a number of times the fault
 * meets one call.
 */
const fault = v.strictObject({
  path: v.pipe(v.string(), v.minLength(1)),
  kind: v.picklist(FAULT_KINDS),
  times: v.optional(integerFrom(1, 10_000), 1),
  status: v.optional(integerFrom(300, 599)),
  code: v.optional(v.string()),
  error: v.optional(v.string()),
  ms: v.optional(integerFrom(0, 600_000)),
});

/**
 * Ties the input type of the handler to the output of its schema, so that each entry of the table
 * is checked against its own fields.
 */
const control = <Schema extends v.GenericSchema>(schema: Schema, run: (service: Service, input: v.InferOutput<Schema>) => unknown) => ({ schema, run });

/**
 * A key is the method, a space and the path below /trial/, exactly as answerTrial puts it
 * together.
 */
const CONTROLS = {
  "GET code": control(v.strictObject({ email }), ({ codes }, query) => ({ code: codes.lastFor(query.email) ?? refuse(404, "no code was sent there") })),

  // Open sessions and the clock stay as they are.
  "POST reset": control(v.strictObject({ members: v.optional(integerFrom(1, 50_000), 300) }), (service, { members }) => {
    // The two kinds handed to clear are those that outlive it. The log, the faults and the sent
    // codes are not in the store and are emptied separately below.
    service.store.write(() => {
      service.store.clear([secrets, sessions]);
      seedSample(service, members);
    });
    service.calls?.clear();
    service.faults.clear();
    service.codes.clear();
    return { members };
  }),

  "POST clock": control(v.strictObject({ now: v.nullable(instant) }), ({ clock }, { now }) => {
    clock.set(now);
    return { now: clock.now };
  }),

  // Clearing tells which faults no call has met.
  "POST faults": control(v.union([fault, v.strictObject({})]), ({ faults }, input) => {
    // Read before the clearing, which would otherwise leave nothing to report. The empty object is
    // the sign to clear; a fault with a wrong field matches neither schema and is refused.
    const waiting = faults.all();
    if ("kind" in input) faults.add(input);
    else faults.clear();
    return { waiting };
  }),

  "POST access": control(v.strictObject({ email, ended: v.boolean() }), ({ store, clock }, input) => setAccess(store, input, clock.now)),

  "POST invitation": control(v.strictObject({ email }), ({ store, clock }, input) => acceptInvitation(store, input.email, clock.now)),

  "POST capture": control(v.strictObject({ amountMinor: integerFrom(1, 100_000_000_000), testMode: v.optional(v.boolean(), false) }), (service, payment) => {
    // The currency comes from the gym, so the request cannot name another one.
    const { gym, records } = sampleGym(service.store);
    recordCapture({ records, now: service.clock.now }, { ...payment, currency: gym.currency });
    return payment;
  }),

  "GET calls": control(v.strictObject({}), ({ calls }) => calls?.all()),

  "GET records": control(v.strictObject({ kind: v.string() }), ({ store }, { kind }) => {
    // Refused before the store is read, by the name of the kind.
    if (KEPT_BACK.includes(kind)) refuse(403, "records of this kind are secret");
    return store.everything(kind).map(({ gym, record }) => (gym ? { ...record, gymId: gym } : record));
  }),
};

/** Produces on purpose what is hard to wait for. Only there when it was asked for at the start. */
export async function answerTrial(request: Request, service: Service): Promise<Response> {
  try {
    const url = new URL(request.url);
    // A GET of /trial/calls becomes "GET calls", so the same path with another method is an
    // unknown control.
    const route = `${request.method} ${url.pathname.slice("/trial/".length)}`;
    if (!Object.hasOwn(CONTROLS, route)) refuse(404, "unknown control");
    // The cast gives all entries one common type, since the compiler cannot match a schema to its
    // handler for a key known only at run time. The parse below does the real check.
    const { schema, run } = CONTROLS[route as keyof typeof CONTROLS] as ReturnType<typeof control<v.GenericSchema>>;
    // Query values are strings, so the GET schemas can ask for nothing else. An empty body counts
    // as an empty object, which lets a control with only optional fields be called without one.
    const input = v.safeParse(schema, request.method === "GET" ? Object.fromEntries(url.searchParams) : JSON.parse((await request.text()) || "{}"));
    // Reports the first problem only, led by its field, or by "body" when the problem belongs to
    // no field.
    if (!input.success) throw new Refusal(400, `${v.getDotPath(input.issues[0]) ?? "body"}: ${input.issues[0].message}`);
    return Response.json(service.store.write(() => run(service, input.output)));
  } catch (error) {
    if (error instanceof SyntaxError) return Response.json({ error: "the body is no JSON" }, { status: 400 });
    if (!(error instanceof Refusal)) throw error;
    return Response.json({ error: error.message }, { status: error.status });
  }
}

/** All callers are on this machine, but a page of another origin may be open there, even one whose name was made to lead here. */
export function isOwnTrial({ headers }: IncomingMessage): boolean {
  // A foreign name that resolves to this machine still arrives as itself in the host header and
  // fails here. The pattern covers the whole value, so localhost as the mere beginning of a longer
  // name fails too, as does a missing header.
  const isOwnName = /^(localhost|127\.\d+\.\d+\.\d+|\[::1\])(:\d+)?$/i.test(headers.host ?? "");
  // Requests without an origin pass, as command line clients send none. Otherwise the port counts
  // too: a page on localhost:3000 is refused by a server on localhost:4000.
  return isOwnName && (headers.origin === undefined || headers.origin === `http://${headers.host}`);
}
