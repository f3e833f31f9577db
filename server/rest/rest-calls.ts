/*
 * Answers the HTTP calls for accepting the terms, asking the operator to block or unblock a gym,
 * and inviting staff. The origin header and the session are checked first, then the body is read
 * and the route runs inside one store write. Calls on a gym pass through the caller's active
 * membership, which narrows the records to that gym and supplies the assignment whose role
 * decides. A refusal may be thrown at any depth and becomes a JSON answer at the top.
 */
import { randomUUID } from "node:crypto";
import * as v from "valibot";
import { createInvitationInput } from "@/contracts/account/account";
import { uuidText } from "@/contracts/fields/fields";
import { isOwner, isOwnerOrAdmin } from "@/server/calls/call";
import { inputFault } from "@/server/calls/input-fault";
import type { Service } from "@/server/calls/service";
import { type Account, legalAcceptances } from "@/server/records/accounts";
import { ownerRequests } from "@/server/records/owner-requests";
import type { StaffAssignment } from "@/server/records/team/staff";
import { inviteStaff, staffInvitations, worksHere } from "@/server/records/team/staff-invitations";
import { activeMemberships } from "@/server/records/team/staff-memberships";
import { accountOfSession } from "@/server/sign-in/session-cookie";
import { Records } from "@/server/store/records";
import { Refusal, refuse } from "@/server/store/refusal";

const INVITATIONS_AN_HOUR = 30;

const note = v.pipe(v.string(), v.maxLength(1000));
const legalAcceptanceBody = v.object({ businessId: v.optional(uuidText) });
const blockBody = v.object({ requestType: v.literal("gym_block"), note });
const unblockBody = v.object({ note });

type RestCall = { records: Records; account: Account; now: string; body: unknown };
type GymRestCall = RestCall & { assignment: StaffAssignment };

/** The few plain calls beside the procedures. The gym stands in the path; answers and refusals are plain JSON. */
export async function answerRest(request: Request, service: Service): Promise<Response> {
  try {
    if (request.headers.get("expo-origin") !== "tovrek://") refuse(400, "the application's origin header is missing");
    const account = accountOfSession(service, request.headers);
    // The body is awaited before the write begins, because the function given to the store runs
    // synchronously and can't wait for it.
    const body = request.method === "POST" ? await readJson(request) : undefined;
    const call = { records: new Records(service.store, null), account, now: service.clock.now, body };
    return Response.json(service.store.write(() => answer(request, call)));
  } catch (error) {
    // Only refusals are meant for the caller; any other error is passed on unchanged.
    if (!(error instanceof Refusal)) throw error;
    return Response.json({ code: error.code, message: error.message, error: error.data.error }, { status: error.status });
  }
}

function answer(request: Request, call: RestCall): unknown {
  const path = new URL(request.url).pathname;
  if (path === "/api/v1/legal-acceptance" && request.method === "POST") return acceptTerms(call);
  // For "/api/v1/businesses/ab/owner-requests/unblock" the gym id is "ab" and the action
  // "owner-requests/unblock". A path that doesn't match leaves both undefined and ends in the 404
  // below.
  const [, gymId, action] = /^\/api\/v1\/businesses\/([^/]+)\/(.+)$/.exec(path) ?? [];
  const route = `${request.method} ${action}`;
  if (!gymId) refuse(404, "unknown address");
  switch (route) {
    case "GET owner-requests":
      return ownerCall(call, gymId).records.all(ownerRequests).toReversed();
    case "POST owner-requests":
      // Arguments are evaluated from left to right, so somebody who isn't the owner gets 403 even
      // when the body is malformed.
      return askOperator(ownerCall(call, gymId), checked(blockBody, call.body));
    case "POST owner-requests/unblock":
      return askOperator(ownerCall(call, gymId), { requestType: "gym_unblock", ...checked(unblockBody, call.body) });
    case "POST invitations":
      return invite(gymCallOf(call, gymId), checked(createInvitationInput, call.body));
    default:
      return refuse(404, "unknown address");
  }
}

function acceptTerms({ records, account, now, body }: RestCall): object {
  const { businessId = null } = checked(legalAcceptanceBody, body);
  records.put(legalAcceptances, { id: randomUUID(), accountId: account.id, businessId, acceptedAt: now });
  return { status: "accepted" };
}

function askOperator({ records, now }: GymRestCall, request: Pick<v.InferOutput<typeof blockBody>, "note"> & { requestType: "gym_block" | "gym_unblock" }) {
  return records.put(ownerRequests, { id: randomUUID(), requestType: request.requestType, submittedAt: now, note: request.note, status: "pending" });
}

function invite({ records, assignment, now }: GymRestCall, { email, role }: v.InferOutput<typeof createInvitationInput>) {
  if (!isOwnerOrAdmin({ assignment }) || (role === "admin" && !isOwner({ assignment }))) refuse(403, "your role may not invite this role");
  if (worksHere(records, email, now)) refuse(400, "they work in this gym already");
  // The hour slides with the clock: at 12:00, the gym's stored invitations created after 11:00
  // count, whoever sent them. With 29 of them another one passes, with 30 it is refused.
  const anHourAgo = new Date(Date.parse(now) - 3_600_000).toISOString();
  const sent = records.all(staffInvitations);
  if (sent.filter(({ createdAt }) => createdAt > anHourAgo).length >= INVITATIONS_AN_HOUR) refuse(429, "too many invitations were sent; try again later");
  // This comes after every check because it also removes the address's waiting invitations, which
  // a refused call must leave alone.
  inviteStaff(records, { email, role, invitedByAssignmentId: assignment.id, now });
  return { status: "invited", email, role };
}

/**
 * Turns a call without a gym into one within it. An unknown gym and one where the account has no
 * active assignment get the same 403, so the answer doesn't tell them apart.
 */
function gymCallOf(call: RestCall, gymId: string): GymRestCall {
  const id = gymId.toLowerCase();
  const membership = activeMemberships(call.records, call.account.id, call.now).find(({ gym }) => gym.id === id);
  if (!membership) refuse(403, "no access to this gym");
  return { ...call, records: call.records.of(id), assignment: membership.assignment };
}

function ownerCall(call: RestCall, gymId: string): GymRestCall {
  const own = gymCallOf(call, gymId);
  return isOwner(own) ? own : refuse(403, "only the gym's owner may do this");
}

/**
 * Returns the schema's output instead of the body as sent, so callers must go on with the result
 * to get what the schema changed.
 */
function checked<Schema extends v.GenericSchema>(schema: Schema, body: unknown): v.InferOutput<Schema> {
  const result = v.safeParse(schema, body);
  if (!result.success) throw inputFault(result.issues);
  return result.output;
}

/**
 * An empty body is no JSON either, so a POST without one is refused with 400.
 */
async function readJson(request: Request): Promise<unknown> {
  try {
    return await request.json();
  } catch {
    return refuse(400, "the body is no JSON");
  }
}
