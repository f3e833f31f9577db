/*
 * Lets a spec act as a member of staff through plain HTTP, with no page involved. The person's gym
 * is looked up in the trial's records, a session is opened on the given request context, and what
 * comes back is one function that sends any procedure by its dotted name. A right over money is
 * granted by the owner in the same way and comes back together with the call that takes it away
 * again.
 */
import type { APIRequestContext } from "@playwright/test";
import { contractMethod } from "@/contracts/contract-method";
import type { Trial } from "./journey";
import { openSession } from "./sign-in";

type Assignment = { id: string; gymId: string; accountId: string };

/** Calls of the person whose session `requests` holds; without a gym, those of the account. */
export function callsOf(requests: APIRequestContext, { origin }: Trial, gymId?: string) {
  // "branches.list" ends in `/rpc/branches/list`. With GET the input travels as JSON text in the
  // query, with POST as the body, both times wrapped in `json`, as the answer is too.
  return async (procedure: string, input: object = {}) => {
    const path = procedure.split(".");
    const url = `${origin}/api/v1/rpc/${path.join("/")}`;
    const headers = { "expo-origin": "tovrek://", ...(gymId && { "x-tovrek-business-id": gymId }) };
    const response =
      contractMethod(path) === "GET"
        ? await requests.get(url, { headers, params: { data: JSON.stringify({ json: input }) } })
        : await requests.post(url, { headers, data: { json: input } });
    if (!response.ok()) throw new Error(`${procedure} answered ${response.status()}: ${await response.text()}`);
    return (await response.json()).json;
  };
}

/** What somebody of the gym's staff does on a phone of their own. */
export async function actAs(requests: APIRequestContext, trial: Trial, email: string) {
  const { gymId } = await assignmentOf(trial, email);
  await openSession(requests, trial.origin, email);
  return callsOf(requests, trial, gymId);
}

/** What the owner does meanwhile on another phone: for all branches, or the named one. */
export async function grantFinance(
  owner: APIRequestContext,
  trial: Trial,
  email: string,
  capability: string,
  branch?: string,
): Promise<{ revoke: () => Promise<void> }> {
  const call = await actAs(owner, trial, "owner@tovrek.test");
  const { id: assignmentId } = await assignmentOf(trial, email);
  const branches: { id: string; name: string }[] = await call("branches.list");
  // Without a branch no name matches and null goes out, which grants the right for all branches. A
  // given name must therefore be spelled exactly as in the list.
  const branchId = branches.find(({ name }) => name === branch)?.id ?? null;
  const { grant } = await call("financeCapabilities.grant", { assignmentId, capability, branchId });
  return { revoke: () => call("financeCapabilities.revoke", { grantId: grant.id }) };
}

async function assignmentOf(trial: Trial, email: string): Promise<Assignment> {
  const accounts = await trial.get<{ id: string; email: string }[]>("records?kind=accounts");
  const account = accounts.find((one) => one.email === email);
  const assignments = await trial.get<Assignment[]>("records?kind=staffAssignments");
  // An unknown address leaves `account` undefined, matches no assignment and ends in the same
  // error.
  const assignment = assignments.find(({ accountId }) => accountId === account?.id);
  if (!assignment) throw new Error(`${email} has no place at a gym.`);
  return assignment;
}
