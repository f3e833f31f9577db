import type { Page } from "@playwright/test";
import { expect, type Trial, test } from "../journey";
import { seriousFindings } from "../page-checks";
import { openSyncedDesk, type StoredMember, waitForSync } from "./desk";

const NAME = "Zubin Quartermaine";

async function openForm(page: Page, trial: Trial, email?: string): Promise<void> {
  const { gymId } = await openSyncedDesk(page, trial, email);
  await page.goto(`/staff/live/members/add?businessId=${gymId}`);
  await page.getByLabel("Member name (required)").fill(` ${NAME} `);
}

const add = (page: Page) => page.getByRole("button", { name: "Add member" }).click();
const stored = async (trial: Trial) => (await trial.get<StoredMember[]>("records?kind=members")).filter(({ displayName }) => displayName === NAME);

test("a new member gets the next number, and a taken one is told at its field", async ({ page, trial }) => {
  await openForm(page, trial, "owner@tovrek.test");
  await page.getByLabel("Member number (optional)").fill("0001");
  await add(page);
  await expect(page.getByText("This member number is already in use. Choose another.")).toBeVisible();
  expect(await seriousFindings(page)).toEqual([]);
  await page.getByLabel("Member number (optional)").fill("");
  await page.getByRole("radio", { name: "Fort Kochi" }).click();
  await add(page);
  await expect(page).toHaveURL(/\/staff\/live\/members\/[0-9a-f-]{36}/);
  expect(await stored(trial)).toMatchObject([{ displayName: NAME, memberNumber: expect.stringMatching(/^\d{4}$/) }]);
});

for (const { rule, fault } of [
  { rule: "the answer was lost", fault: { kind: "lost-answer" } },
  { rule: "nothing reached the server", fault: { kind: "no-answer" } },
  { rule: "the server was out of order", fault: { kind: "status", status: 503 } },
]) {
  test(`a new member is on the books once when ${rule}`, async ({ page, trial }) => {
    await openForm(page, trial);
    await trial.post("faults", { path: "members.create", times: 1, ...fault });
    await add(page);
    await expect(page).toHaveURL(/\/staff\/live\/members\/local/);
    await page.getByRole("tab", { name: "Today" }).click();
    await page.getByRole("button", { name: "Sync now" }).last().click();
    await waitForSync(page);
    await expect.poll(() => stored(trial)).toHaveLength(1);
  });
}
