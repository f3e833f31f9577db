/*
 * Sends and schedules announcements through the staff screen while the trial server is told to
 * drop requests or answers, and compares what the sheet says with what was recorded. The helpers
 * fill in the sheet; the tests then press its buttons, and read the server's records or logged
 * calls as the final proof. Faults and the server's clock are state of the trial, so a fault has
 * to be posted before the press it should hit, and lifted before a step that needs an answer.
 */
import type { Page } from "@playwright/test";
import { actAs } from "../gym-calls";
import { expect, type Trial, test } from "../journey";
import { sentCalls } from "../sent-calls";
import { signIn } from "../sign-in";

const ANNOUNCEMENTS = "/staff/live/more/announcements";
/**
 * The second sentence stands only while the same request can still be repeated. Once that has run
 * out, the first sentence remains alone.
 */
const UNCLEAR = "May have been sent — check the list before retrying. Retry sends the same request.";

const sheet = (page: Page) => page.getByRole("dialog", { name: "New announcement" });
const notice = (page: Page, title: string) => page.getByRole("region", { name: title });

/**
 * Leaves the sheet open and unsent, so that the caller can still pick a branch or a time before
 * pressing the final button.
 */
async function write(page: Page, title: string): Promise<void> {
  await page.getByRole("button", { name: "Write an announcement" }).click();
  await sheet(page).getByRole("textbox", { name: "Title" }).fill(title);
  await sheet(page).getByRole("textbox", { name: "Message" }).fill("We open at 7.");
}

/** The time is typed as the browser's own clock shows it. */
async function schedule(page: Page, atMs: number): Promise<void> {
  await sheet(page).getByRole("radio", { name: "Schedule" }).click();
  // The offset is UTC minus local time in minutes, so subtracting it makes the ISO text read as
  // local time: at −330, 10:00 UTC becomes 15:30. The cut at 16 characters drops seconds and the
  // Z. It runs in the page because the browser's time zone may differ from the test runner's.
  const local = await page.evaluate((ms) => new Date(ms - new Date(ms).getTimezoneOffset() * 60_000).toISOString().slice(0, 16), atMs);
  await sheet(page).getByRole("textbox", { name: "Scheduled date and time" }).fill(local);
  await sheet(page).getByRole("button", { name: "Schedule" }).click();
}

/**
 * Gives one status for each record with this title, so a duplicate shows up as a second element
 * and a missing announcement as an empty list.
 */
const onServer = async (trial: Trial, title: string) =>
  (await trial.get<{ title: string; status: string }[]>("records?kind=announcements")).filter((one) => one.title === title).map(({ status }) => status);

test("an announcement is counted, sent again when its request got lost, and is there once though the answer got lost as well", async ({ page, trial }) => {
  await signIn(page, trial, "admin@tovrek.test");
  await page.goto(ANNOUNCEMENTS);
  await write(page, "Diwali opening hours");
  await sheet(page).getByRole("radio", { name: "One branch" }).click();
  await expect(sheet(page).getByText("Choose a branch.")).toBeVisible();
  await expect(sheet(page).getByRole("button", { name: "Send now" })).toBeDisabled();
  await sheet(page).getByRole("radio", { name: "Fort Kochi" }).click();
  await sheet(page).getByRole("button", { name: "Check recipient count" }).click();
  await expect(sheet(page).getByText(/^This reaches \d+ members\.$/)).toBeVisible();

  await trial.post("faults", { path: "announcements.send", kind: "no-answer", times: 1 });
  await sheet(page).getByRole("button", { name: "Send now" }).click();
  await expect(sheet(page).getByText(UNCLEAR)).toBeVisible();
  // This time the announcement does reach the server and only the answer is lost, yet the sheet
  // must end with a plain success.
  await trial.post("faults", { path: "announcements.send", kind: "lost-answer", times: 1 });
  await sheet(page).getByRole("button", { name: "Send now" }).click();
  await expect(page.getByText("Announcement sent.")).toBeVisible();
  await expect(sheet(page)).toBeHidden();
  await expect(notice(page, "Diwali opening hours")).toContainText("Fort Kochi");
  expect(await onServer(trial, "Diwali opening hours")).toEqual(["sent"]);
  const [first, second] = await sentCalls(trial, "announcements.send");
  // Both presses must carry one key, which marks them as the same request.
  expect(second?.requestKey).toBe(first?.requestKey);
});

test("an announcement that is tried again after its request has run out reaches nobody twice", async ({ page, trial }) => {
  // The page's clock has to be taken over before the screen loads, or its later jump would not
  // reach timers already started.
  await page.clock.install();
  await signIn(page, trial, "owner@tovrek.test");
  await page.goto(ANNOUNCEMENTS);
  await write(page, "Pool closed");
  // Neither the answer comes through nor the list.
  await trial.post("faults", { path: "announcements.send", kind: "lost-answer", times: 1 });
  await trial.post("faults", { path: "announcements.list", kind: "no-answer", times: 100 });
  await sheet(page).getByRole("button", { name: "Send now" }).click();
  await expect(sheet(page).getByText(UNCLEAR)).toBeVisible();
  // Eleven minutes pass in the browser alone; the server's clock stays as it is.
  await page.clock.fastForward("11:00");
  // An exact match is needed here, since the longer message from before contains this sentence
  // too.
  await expect(sheet(page).getByText("May have been sent — check the list before retrying.", { exact: true })).toBeVisible();
  await sheet(page).getByRole("button", { name: "Send now" }).click();
  await expect(sheet(page).getByText(/could not be looked for, so nothing was sent\. Try again\.$/)).toBeVisible();
  // The first press did arrive, and the second added no call: with the list out of reach, the page
  // can't rule out a duplicate and holds back.
  expect([await onServer(trial, "Pool closed"), (await sentCalls(trial, "announcements.send")).length]).toEqual([["sent"], 1]);
  // Clears what is left of the hundred list failures.
  await trial.post("faults", {});
});

test("a scheduled announcement goes out when its time has come, and a cancelled one never does", async ({ page, trial, playwright }) => {
  const soon = Date.now() + 30 * 60_000;
  await signIn(page, trial, "owner@tovrek.test");
  await page.goto(ANNOUNCEMENTS);
  await write(page, "Holiday classes");
  await schedule(page, soon);
  await expect(page.getByText("Announcement scheduled.")).toBeVisible();

  // It is there, though its sender can't know; cancelled by a colleague, it must not count as sent when it goes out again.
  await trial.post("faults", { path: "announcements.send", kind: "lost-answer", times: 1 });
  await trial.post("faults", { path: "announcements.list", kind: "no-answer", times: 100 });
  await write(page, "Late opening");
  await schedule(page, soon);
  await expect(sheet(page).getByText(UNCLEAR)).toBeVisible();
  // A request context of its own keeps the colleague's session apart from the one in the page.
  const colleague = await actAs(await playwright.request.newContext(), trial, "admin@tovrek.test");
  const [late] = (await trial.get<{ id: string; title: string }[]>("records?kind=announcements")).filter(({ title }) => title === "Late opening");
  await colleague("announcements.cancel", { announcementId: late?.id });
  // The retry needs its real answer now. Its key belongs to the cancelled announcement, so the
  // server refuses it, and the next press goes out as a new request.
  await trial.post("faults", {});
  await sheet(page).getByRole("button", { name: "Schedule" }).click();
  await expect(sheet(page).getByText("That request was already used. Reload and try again.")).toBeVisible();
  await sheet(page).getByRole("button", { name: "Schedule" }).click();
  await expect(page.getByText("Announcement scheduled.")).toBeVisible();

  // One minute past the scheduled half hour, counted from a later start, so both announcements are
  // due.
  await trial.post("clock", { now: new Date(Date.now() + 31 * 60_000).toISOString() });
  await page.reload();
  await expect(notice(page, "Holiday classes")).toContainText("Sent");
  // Two records share the title: the cancelled one stayed cancelled, and the one scheduled after
  // the refusal went out.
  expect(await onServer(trial, "Late opening")).toEqual(["cancelled", "sent"]);
  await trial.post("clock", { now: null });
});
