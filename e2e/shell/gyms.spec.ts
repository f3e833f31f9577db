import type { Page } from "@playwright/test";
import { expect, test } from "../journey";
import { signIn } from "../sign-in";

const HARBOUR = "Harbour Strength Club";
const HILLSIDE = "Hillside Yoga Room";

const picker = (page: Page, gym: string) => page.getByRole("button", { name: `Gym: ${gym}. Change gym` });

async function chooseGym(page: Page, gym: string): Promise<void> {
  await page.getByRole("button", { name: /^(Choose a gym|Gym: )/ }).click();
  await page.getByRole("dialog", { name: "Choose a gym" }).getByRole("button", { name: gym }).click();
}

test("staff of two gyms choose one before anything of a gym loads", async ({ page, trial }) => {
  await signIn(page, trial, "both@tovrek.test");
  await page.goto("/staff/live/attendance");
  await expect(page.getByText("Pick a gym to load this screen. Nothing loads until you choose.")).toBeVisible();
  await expect(page.getByRole("tab", { name: "Members" })).toBeHidden();
  await chooseGym(page, HARBOUR);
  await expect(picker(page, HARBOUR)).toBeVisible();
  await expect(page.getByRole("tab", { name: "Members" })).toBeVisible();
});

test("a link opens its gym, and follows when another one is chosen elsewhere", async ({ page, trial }) => {
  const gyms = await trial.get<{ id: string; name: string }[]>("records?kind=gyms");
  const idOf = (name: string) => gyms.find((gym) => gym.name === name)?.id;
  await signIn(page, trial, "both@tovrek.test");
  await page.goto(`/staff/live/finance?businessId=${idOf(HILLSIDE)}`);
  await expect(picker(page, HILLSIDE)).toBeVisible();
  await page.getByRole("tab", { name: "Attendance" }).click();
  await expect(picker(page, HILLSIDE)).toBeVisible();
  await chooseGym(page, HARBOUR);
  await expect(picker(page, HARBOUR)).toBeVisible();
  await page.getByRole("tab", { name: "Finance" }).click();
  await expect(picker(page, HARBOUR)).toBeVisible();
  await expect(page).toHaveURL(new RegExp(`/staff/live/finance\\?businessId=${idOf(HARBOUR)}$`));
});
