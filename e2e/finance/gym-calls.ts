/*
 * Sends writes straight to the API, past the screens. writesOf binds a session and a gym once, and
 * returns a function that posts one procedure at a time and throws on a failed answer.
 * grantFinance signs the owner in, gives a staff member one right through it, and hands back the
 * call that ends that same grant.
 */
import type { APIRequestContext } from "@playwright/test";
import type { Trial } from "../journey";
import { openSession } from "../sign-in";

type Assignment = { id: string; gymId: string; accountId: string };

/** Writes of the person whose session `requests` holds; without a gym, those of the account. */
export function writesOf(requests: APIRequestContext, { origin }: Trial, gymId?: string) {
  return async (procedure: string, input: object) => {
    // "financeCapabilities.grant" is posted to /api/v1/rpc/financeCapabilities/grant.
    const response = await requests.post(`${origin}/api/v1/rpc/${procedure.replace(".", "/")}`, {
      data: { json: input },
      headers: { "expo-origin": "tovrek://", ...(gymId && { "x-tovrek-business-id": gymId }) },
    });
    if (!response.ok()) throw new Error(`${procedure} answered ${response.status()}: ${await response.text()}`);
    return (await response.json()).json;
  };
}

/** What the owner does meanwhile on another phone. */
export async function grantFinance(owner: APIRequestContext, trial: Trial, email: string, capability: string): Promise<{ revoke: () => Promise<void> }> {
  const accounts = await trial.get<{ id: string; email: string }[]>("records?kind=accounts");
  const account = accounts.find((one) => one.email === email);
  const assignments = await trial.get<Assignment[]>("records?kind=staffAssignments");
  const assignment = assignments.find(({ accountId }) => accountId === account?.id);
  // This comes before the first call, which acts for whoever's session `owner` holds.
  await openSession(owner, trial.origin, "owner@tovrek.test");
  const call = writesOf(owner, trial, assignment?.gymId);
  const { grant } = await call("financeCapabilities.grant", { assignmentId: assignment?.id, capability, branchId: null });
  return { revoke: () => call("financeCapabilities.revoke", { grantId: grant.id }) };
}
