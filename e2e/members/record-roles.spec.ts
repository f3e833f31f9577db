/*
 * Checks what each role sees on a member's record, that no panel is drawn and then withdrawn, and
 * how a member's photo is kept. The role tests let an owner prepare the member in a separate
 * browser context, then open the record as the role itself with a watcher running in the page. The
 * watcher gathers panel titles from the first frame on and is asked once the network is quiet. The
 * photo tests go through the file chooser, once with a lost answer and once with the application
 * ended while it is open.
 */
import type { Page } from "@playwright/test";
import { expect, type Trial, test } from "../journey";
import { openNewMember, signInToGym } from "./open-member";

/** Panels by their titles; a title's count or number changes. */
const PANELS = "[role=main] [aria-labelledby]";

/** Remembers each panel that was drawn, so that one which went away again is found. */
async function watchPanels(page: Page): Promise<() => Promise<string[]>> {
  // Runs in every document before the page's own scripts, so a reload starts with an empty set.
  // The function is sent to the browser and can't reach constants of this file, which is why the
  // selector is passed as an argument.
  await page.addInitScript((panels) => {
    const seen = new Set<string>();
    // Goes from the panel to the element that its aria-labelledby names, and gives an empty title
    // if that element isn't there.
    const shown = () =>
      [...document.querySelectorAll(panels)].map((panel) => document.getElementById(panel.getAttribute("aria-labelledby")!)?.textContent ?? "");
    // Cuts the title at the first dot, so "Notes · 1" and "Notes · 2" both count as "Notes" and a
    // changed number is not taken for a vanished panel.
    const plain = () => shown().map((title) => title.replace(/ · .*/, ""));
    // Looks once per animation frame and books the next look itself, so even a panel drawn for a
    // short moment is caught.
    const look = () => {
      for (const title of plain()) seen.add(title);
      requestAnimationFrame(look);
    };
    look();
    // Compares when asked, not while watching: a panel that went away and came back by then is not
    // reported.
    Object.assign(window, { vanishedPanels: () => [...seen].filter((title) => !plain().includes(title)) });
  }, PANELS);
  return () => page.evaluate(() => (window as unknown as { vanishedPanels: () => string[] }).vanishedPanels());
}

const DENIED_PAYMENTS = "Payment history is unavailable with your current finance access.";

/**
 * Where finance is false, the rights are revoked before the role signs in. The names in sees and
 * misses are matched exactly as button labels.
 */
const roles = [
  { who: "the owner", email: "owner@tovrek.test", finance: true, sees: ["Issue membership period", "Record measurement", "Change referral"], misses: [] },
  { who: "an admin", email: "admin@tovrek.test", finance: true, sees: ["Issue membership period", "Record measurement", "Change referral"], misses: [] },
  { who: "an admin without finance rights", email: "manager@tovrek.test", finance: false, sees: ["Issue membership period"], misses: ["Issue invoice"] },
  { who: "reception", email: "reception@tovrek.test", finance: false, sees: ["Record measurement"], misses: ["Issue membership period", "Change referral"] },
];

for (const { who, email, finance, sees, misses } of roles) {
  test(`${who} sees their own record, and no panel that goes away again`, async ({ page, trial, browser }) => {
    // A context of its own keeps the owner's session and stored data out of the page under test,
    // which then starts as a fresh phone.
    const owner = await browser.newContext();
    const { gymId, memberId, call } = await openNewMember(await owner.newPage(), trial);
    // Must come before the context is closed, because call sends its requests through it.
    if (!finance) await takeFinanceRights(trial, call, email);
    await owner.close();

    // Init scripts take effect from the next navigation on, so the watcher has to be in place
    // before signing in.
    const vanished = await watchPanels(page);
    await signInToGym(page, trial, email);
    await page.goto(`/staff/live/members/${memberId}?businessId=${gymId}`);
    await expect(page.getByText("Member passes")).toBeVisible();
    for (const name of sees) await expect(page.getByRole("button", { name, exact: true })).toBeVisible();
    for (const name of misses) await expect(page.getByRole("button", { name, exact: true })).toBeHidden();
    // With visible set to false this expects the text to be absent or hidden, so one line covers
    // both kinds of role.
    await expect(page.getByText(DENIED_PAYMENTS).first()).toBeVisible({ visible: !finance });
    await page.getByRole("button", { name: "Edit", exact: true }).click();
    // The same form opens for all four roles, but reception gets no choice of home branch in it.
    await expect(page.getByRole("radiogroup", { name: "Home branch" })).toBeVisible({ visible: email !== "reception@tovrek.test" });
    // Late answers could still remove a panel, so the question is put only when requests have
    // stopped.
    await page.waitForLoadState("networkidle");
    expect(await vanished()).toEqual([]);

    // Now the phone's copy comes first.
    await page.reload();
    await expect(page.getByText("Member passes")).toBeVisible();
    await page.waitForLoadState("networkidle");
    // The set began anew with the reload, so this speaks for the second start alone.
    expect(await vanished()).toEqual([]);
  });
}

type Grant = { id: string; assignmentId: string; revokedAt: string | null };

/**
 * Goes from the email to the account, from there to its assignments, and revokes the finance
 * grants that belong to them. Grants already revoked are skipped. An email without an account
 * matches no assignment, and then nothing is revoked.
 */
async function takeFinanceRights(trial: Trial, call: (procedure: string, input: object) => Promise<unknown>, email: string): Promise<void> {
  const account = (await trial.get<{ id: string; email: string }[]>("records?kind=accounts")).find((one) => one.email === email);
  const assignments = await trial.get<{ id: string; accountId: string }[]>("records?kind=staffAssignments");
  const own = new Set(assignments.filter(({ accountId }) => accountId === account?.id).map(({ id }) => id));
  const grants = await trial.get<Grant[]>("records?kind=financeGrants");
  for (const { id, assignmentId, revokedAt } of grants) if (own.has(assignmentId) && !revokedAt) await call("financeCapabilities.revoke", { grantId: id });
}

test("a photo is kept with the member's consent, shown at once, also when the answer was lost, and gone once it is removed", async ({ page, trial }) => {
  const { memberId, open } = await openNewMember(page, trial);
  const dialog = (name: string) => page.getByRole("alertdialog").getByRole("button", { name, exact: true });
  // Listening starts before the click, as the event could otherwise pass unnoticed. The promise is
  // awaited only when the file is handed over.
  const chooser = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: "Add photo" }).click();
  await (await chooser).setFiles({ name: "face.png", mimeType: "image/png", buffer: Buffer.from(ONE_DOT, "base64") });
  await trial.post("faults", { path: "memberPhotos.upload", kind: "lost-answer", times: 1 });
  await dialog("Confirm photo").click();
  await expect(page.locator("[role=main] img")).toHaveCount(1);
  await expect(page.getByRole("button", { name: "Remove photo" })).toBeVisible();
  await expect(page.getByText(/^The photo may have been saved/)).toBeHidden();
  // Loads the record afresh, so the consent is looked up after the page has been through its
  // recovery from the lost answer.
  await open();
  const consents = await trial.get<{ id: string; withdrawnAt: string | null }[]>("records?kind=photoConsents");
  expect(consents.find(({ id }) => id === memberId)).toMatchObject({ withdrawnAt: null });

  await page.getByRole("button", { name: "Remove photo" }).click();
  await dialog("Remove").click();
  await expect(page.getByRole("button", { name: "Add photo" })).toBeVisible();
  // Without a photo the initials of Rani Paul take its place again.
  await expect(page.getByText("RP", { exact: true })).toBeVisible();
});

test("a phone that ends the application behind the camera leads back to the member once, and the photo is taken after all", async ({ page, trial }) => {
  const { memberId } = await openNewMember(page, trial);
  // Opens the chooser, never answers it, and loads the start page instead, which throws the
  // running page away. The start must then lead back to this member with the question open.
  const endBehindCamera = async () => {
    const chooser = page.waitForEvent("filechooser");
    await page.getByRole("button", { name: "Add photo" }).click();
    await chooser;
    await page.goto("/staff/live");
    await expect(page.getByRole("alertdialog", { name: "The photo was not taken" })).toBeVisible();
    expect(page.url()).toContain(memberId);
  };
  await endBehindCamera();
  // Whoever leaves the question open is not led there at each start.
  await page.reload();
  // Pressing Add photo works only if the reload did not bring the question back over the record.
  // The new attempt must raise it again.
  await endBehindCamera();
  const second = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: "Try again" }).click();
  await (await second).setFiles({ name: "face.png", mimeType: "image/png", buffer: Buffer.from(ONE_DOT, "base64") });
  await page.getByRole("button", { name: "Confirm photo" }).click();
  await expect(page.getByRole("button", { name: "Remove photo" })).toBeVisible();
});

/**
 * Can stand below the tests that use it, since their bodies run only after the whole module has
 * been loaded.
 */
const ONE_DOT = "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==";
