/*
 * Lets a page sign out while two saves are still waiting for their answers, then delivers those
 * answers during the next person's session. `holdAnswers` parts what the server does from what the
 * page hears: the request is handled at once, and its answer waits for a release function. Both
 * releases come after the second sign-in and after a name has been typed into a new form, because
 * that form is what a late answer could disturb.
 */
import type { Page } from "@playwright/test";
import { button, choose, press, sheet } from "../controls";
import { goWithinPage } from "../go-within-page";
import { expect, type Trial, test } from "../journey";
import { openNewMember } from "../members/open-member";
import { openTab } from "../open-tab";
import { sentCalls, settledCalls } from "../sent-calls";
import { acceptTerms, askForCode, codeFor, enterCode, today } from "./sign-in-by-hand";

test("what somebody had under way as they signed out reaches neither the next colleague nor the server under their name", async ({ page, trial }) => {
  await openNewMember(page, trial);
  // The session has ended by the time that the server gets to the note, while it had changed the member at once.
  const letNoteEnd = await holdAnswers(page, "memberNotes/create", { cookie: "" });
  await page.getByLabel("New internal note").fill("Owes the trainer for May");
  await press(page, "Add note");
  const letChangeEnd = await holdAnswers(page, "members/update");
  await press(page, "Edit");
  const form = sheet(page, "Edit member");
  await form.getByLabel("Phone").fill("+91 98470 11111");
  await choose(form, "Home branch", "Fort Kochi");
  await press(form, "Save changes");
  await expect(button(form, "Saving…")).toBeVisible();

  await goWithinPage(page, "/staff/live/more");
  await press(page, "Sign out");
  await page.getByRole("button", { name: /^Sign out and discard \d unsent save/ }).click();
  await signInNext(page, trial, "reception@tovrek.test");
  await openTab(page, "Members");
  await press(page, "Add member");
  const name = page.getByLabel("Member name (required)");
  await name.fill("Zubin");
  // The releases belong after the typing, and `settledCalls` before the checks. An alert that has
  // not appeared yet also counts as zero alerts, so checking sooner would pass without proving
  // anything.
  await Promise.all([letNoteEnd(), letChangeEnd()]);
  await settledCalls(trial);
  await expect(page.getByRole("alertdialog")).toHaveCount(0);
  await expect(name).toHaveValue("Zubin");
  expect(await sentCalls(trial, "members.changeHomeBranch")).toEqual([]);
});

async function signInNext(page: Page, trial: Trial, email: string): Promise<void> {
  await askForCode(page, email);
  await enterCode(page, await codeFor(trial, email));
  await acceptTerms(page);
  await expect(today(page)).toBeVisible();
}

/** The server answers at once, and the page hears it only when the function that comes back is called. */
async function holdAnswers(page: Page, procedure: string, headers: Record<string, string> = {}): Promise<() => Promise<unknown>> {
  const { promise, resolve } = Promise.withResolvers<void>();
  const address = new RegExp(`/${procedure}$`);
  await page.route(address, async (route) => {
    const request = route.request();
    // Later keys win in the spread, so `cookie: ""` replaces the page's own cookie. Playwright
    // gives request header names in lower case, so the key passed in must be lower case too.
    const response = await route.fetch({ headers: { ...request.headers(), ...headers } });
    await promise;
    await route.fulfill({ response });
  });
  return async () => {
    // Listening starts before `resolve()`, since a response that came first would be missed and
    // the wait would run out.
    const heard = page.waitForResponse(address);
    resolve();
    await (await heard).finished();
  };
}
