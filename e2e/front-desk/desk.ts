import type { APIRequestContext, Page } from "@playwright/test";
import { actAs } from "../gym-calls";
import { expect, type Trial } from "../journey";
import { signIn } from "../sign-in";

export type StoredMember = { id: string; displayName: string; memberNumber: string; status: string };
export type StoredVisit = { id: string; memberId: string; branchId: string; arrivedAt: string; recordedOffline: boolean; checkedOutAt: string | null };

export const SAMPLE_GYM = "Harbour Strength Club";

/** Signs in and waits until this phone holds the whole gym. */
export async function openSyncedDesk(page: Page, trial: Trial, email = "reception@tovrek.test"): Promise<{ gymId: string }> {
  await signIn(page, trial, email);
  await page.goto("/staff/live");
  await waitForSync(page);
  const gyms = await trial.get<{ id: string; name: string }[]>("records?kind=gyms");
  return { gymId: gyms.find(({ name }) => name === SAMPLE_GYM)!.id };
}

export async function waitForSync(page: Page): Promise<void> {
  // The screens behind the front one have a sync bar of their own. On a busy machine nothing takes as long as a gym's first copy.
  await expect(page.getByText("Last synced just now", { exact: true }).filter({ visible: true })).toBeVisible({ timeout: 120_000 });
  await expect(page.getByRole("button", { name: "Sync now" })).toBeEnabled();
}

/** In the list of members. Ends once it shows what was found: until then its rows are those of an earlier list, which may not open any more. */
export async function searchMembers(page: Page, wanted: string): Promise<void> {
  await page.getByRole("textbox", { name: "Search members" }).fill(wanted);
  await page.keyboard.press("Enter");
  await expect(page.getByText(`Search results for “${wanted}”`)).toBeVisible();
}

/** From a member's record, which may name the branches too: ends once the check-in is in front. */
export async function pressCheckIn(page: Page): Promise<void> {
  await page.getByRole("button", { name: "Check in", exact: true }).click();
  await expect(page.getByRole("heading", { name: "Live check-in" })).toBeVisible();
}

/** Somebody of a name that nobody else has, who has not come today and is not checked in still, so that the journey's visit is the only one. */
export async function anActiveMember(trial: Trial, pick: (member: StoredMember) => boolean = () => true): Promise<StoredMember> {
  const members = await trial.get<StoredMember[]>("records?kind=members");
  const yesterday = new Date(Date.now() - 86_400_000).toISOString();
  const visits = await trial.get<StoredVisit[]>("records?kind=visits");
  const lately = new Set(visits.flatMap(({ memberId, arrivedAt, checkedOutAt }) => (arrivedAt > yesterday || checkedOutAt === null ? memberId : [])));
  const isAlone = ({ displayName }: StoredMember) => members.filter((other) => other.displayName === displayName).length === 1;
  return members.find((member) => member.status === "active" && isAlone(member) && !lately.has(member.id) && pick(member))!;
}

/** Somebody whom a colleague has just checked in: at some hours nobody else is inside. */
export async function aGuest(colleague: APIRequestContext, trial: Trial): Promise<{ name: string; visit: StoredVisit }> {
  const call = await actAs(colleague, trial, "reception@tovrek.test");
  const { id: memberId, displayName: name } = await anActiveMember(trial);
  const branches = await trial.get<{ id: string; name: string }[]>("records?kind=branches");
  const branchId = branches.find((branch) => branch.name === "Marine Drive")!.id;
  const { assignmentId: expectedAssignmentId } = await call("attendanceVisits.context");
  return { name, visit: await call("attendanceVisits.record", { memberId, branchId, expectedAssignmentId, requestKey: crypto.randomUUID() }) };
}

/** The member's visits that were not there when the journey began. */
export async function newVisitsOf(trial: Trial, memberId: string): Promise<() => Promise<StoredVisit[]>> {
  const read = () => trial.get<StoredVisit[]>("records?kind=visits");
  const before = new Set((await read()).map(({ id }) => id));
  return async () => (await read()).filter((visit) => visit.memberId === memberId && !before.has(visit.id));
}

/** Checks somebody in without a network; the server will refuse the visit when it is sent. */
export async function keepCheckInToBeRefused(page: Page, trial: Trial, gymId: string): Promise<StoredMember> {
  const member = await anActiveMember(trial);
  await page.goto(`/staff/live/members/check-in/${member.id}?businessId=${gymId}`);
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await trial.post("faults", { path: "attendanceVisits.record", kind: "no-answer", times: 1 });
  await trial.post("faults", { path: "attendanceVisits.recordOffline", kind: "status", status: 409, error: "member not active at arrival", times: 1 });
  await page.getByRole("button", { name: "Record live check-in" }).click();
  await expect(page.getByText("Saved on this phone", { exact: true })).toBeVisible();
  return member;
}
