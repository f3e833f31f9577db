import type { Page } from "@playwright/test";
import { SAMPLE_GYM } from "../front-desk/desk";
import { expect, type Trial } from "../journey";
import { signIn } from "../sign-in";

export type GymCall = <Answer = { id: string }>(procedure: string, input?: object) => Promise<Answer>;

/** Signs in and gives what calls the gym's procedures in the same session, past the screens. */
export async function signInToGym(page: Page, trial: Trial, email: string): Promise<{ gymId: string; call: GymCall }> {
  await signIn(page, trial, email);
  const gyms = await trial.get<{ id: string; name: string }[]>("records?kind=gyms");
  const gymId = gyms.find(({ name }) => name === SAMPLE_GYM)!.id;
  const call: GymCall = async (procedure, input = {}) => {
    const response = await page.request.post(`${trial.origin}/api/v1/rpc/${procedure.replace(".", "/")}`, {
      data: { json: input },
      headers: { "expo-origin": "tovrek://", "x-tovrek-business-id": gymId },
    });
    if (!response.ok()) throw new Error(`${procedure} answered ${response.status()}: ${await response.text()}`);
    return (await response.json()).json;
  };
  return { gymId, call };
}

/** A member whose record nothing is written in yet, open on the screen. */
export async function openNewMember(page: Page, trial: Trial, { staff = "owner@tovrek.test", ...details }: { staff?: string; [detail: string]: unknown } = {}) {
  const { gymId, call } = await signInToGym(page, trial, staff);
  const branches = await trial.get<{ id: string; name: string }[]>("records?kind=branches");
  const homeBranchId = branches.find(({ name }) => name === "Marine Drive")?.id;
  const member = await call("members.create", { displayName: "Rani Paul", homeBranchId, requestKey: "journey-member", ...details });
  const open = async () => {
    await page.goto(`/staff/live/members/${member.id}?businessId=${gymId}`);
    await expect(page.getByRole("heading", { name: "Rani Paul" })).toBeVisible();
  };
  await open();
  return { gymId, memberId: member.id, call, open };
}

/** As when somebody comes back to the application: what a colleague has changed meanwhile is read. */
export const readAgain = (page: Page) => page.evaluate(() => void document.dispatchEvent(new Event("visibilitychange")));
