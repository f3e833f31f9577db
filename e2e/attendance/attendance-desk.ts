/*
 * Gives the attendance tests two views of the same visits: steps and locators on the page, and the
 * records the server holds, read through the trial. Opening the day signs in, picks the branch,
 * shows the full log and returns a desk bound to that branch's id. The desk fetches anew on each
 * call, so a test can compare what is stored before and after a step.
 */
import type { Page } from "@playwright/test";
import type { Trial } from "../journey";
import { signIn } from "../sign-in";

export type StoredVisit = {
  id: string;
  memberId: string;
  branchId: string;
  arrivedAt: string;
  checkedOutAt: string | null;
  invalid: boolean;
  latestCorrectionId: string | null;
  outsideScope: string | null;
};
export type StoredMember = { id: string; displayName: string; memberNumber: string; status: string; homeBranchId: string };

const DAY_MS = 86_400_000;
const BRANCH = "Marine Drive";

/** The card of one visit in the arrivals log. */
export const card = (page: Page, name: string) => page.getByRole("group", { name, exact: true });

/** Opens the day of the main branch. */
export async function openDay(page: Page, trial: Trial, email = "owner@tovrek.test") {
  await signIn(page, trial, email);
  await page.goto("/staff/live/attendance");
  await page.getByRole("radio", { name: BRANCH }).click();
  await showLog(page);
  const branches = await trial.get<{ id: string; gymId: string; name: string }[]>("records?kind=branches");
  const branch = branches.find(({ name }) => name === BRANCH)!;
  return { branchId: branch.id, gymId: branch.gymId, desk: deskOf(trial, branch.id) };
}

/** The log stands below the day's figures, and draws the rows in view only. */
export async function showLog(page: Page): Promise<void> {
  await page.getByRole("radio", { name: "All arrivals" }).click();
}

function deskOf(trial: Trial, branchId: string) {
  const visits = () => trial.get<StoredVisit[]>("records?kind=visits");
  const members = () => trial.get<StoredMember[]>("records?kind=members");
  /** So many days ago by the gym's calendar, the newest first. */
  const arrivals = async (daysAgo = 0) => {
    const day = gymDate(Date.now() - daysAgo * DAY_MS);
    // Only the arrivals are narrowed to the branch; `visits` returns those of other branches and
    // invalid ones too.
    const ofDay = (await visits()).filter((visit) => visit.branchId === branchId && !visit.invalid && gymDate(Date.parse(visit.arrivedAt)) === day);
    return ofDay.toSorted((a, b) => (a.arrivedAt > b.arrivedAt ? -1 : 1));
  };
  return {
    visits,
    members,
    arrivals,
    // An unknown id gives undefined at run time, whatever the type says.
    visit: async (id: string) => (await visits()).find((visit) => visit.id === id)!,
  };
}

/**
 * Shifts the instant by five and a half hours and then reads the UTC date, so the day turns at the
 * gym's midnight: 20:00 UTC on 1 March becomes 01:30 on 2 March and counts as the 2nd.
 */
function gymDate(atMs: number): string {
  return new Date(atMs + 5.5 * 3_600_000).toISOString().slice(0, 10);
}
