import type { APIRequestContext } from "@playwright/test";
import type { Trial } from "../journey";
import { openSession } from "../sign-in";

type Assignment = { id: string; gymId: string; accountId: string };

/** What the owner does meanwhile on another phone. */
export async function grantFinance(owner: APIRequestContext, trial: Trial, email: string, capability: string): Promise<{ revoke: () => Promise<void> }> {
  const accounts = await trial.get<{ id: string; email: string }[]>("records?kind=accounts");
  const account = accounts.find((one) => one.email === email);
  const assignments = await trial.get<Assignment[]>("records?kind=staffAssignments");
  const assignment = assignments.find(({ accountId }) => accountId === account?.id);
  await openSession(owner, trial.origin, "owner@tovrek.test");
  const call = async (procedure: string, input: object) => {
    const response = await owner.post(`${trial.origin}/api/v1/rpc/financeCapabilities/${procedure}`, {
      data: { json: input },
      headers: { "expo-origin": "tovrek://", "x-tovrek-business-id": assignment?.gymId ?? "" },
    });
    if (!response.ok()) throw new Error(`${procedure} answered ${response.status()}: ${await response.text()}`);
    return (await response.json()).json;
  };
  const { grant } = await call("grant", { assignmentId: assignment?.id, capability, branchId: null });
  return { revoke: () => call("revoke", { grantId: grant.id }) };
}
