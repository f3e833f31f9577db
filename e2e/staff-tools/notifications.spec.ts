/*
 * Reads through the owner's inbox while list requests fail and a mark-read answer is held back,
 * and checks that counts and rows stay right all the same. The first test is one long chain: the
 * unread count falls from 5 to 4 to 3 to none, and later steps rely on the rows loaded and marked
 * before. The second test proves from the logged calls that an account without access sends no
 * inbox request.
 */
import { expect, test } from "../journey";
import { readAgain } from "../members/open-member";
import { sentCalls } from "../sent-calls";
import { signIn } from "../sign-in";

const INBOX = "/staff/live/more/notifications";

test("an owner reads on to older notifications and marks one, then all of them read", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await page.goto(INBOX);
  const inbox = page.getByRole("region", { name: /^Inbox/ });
  // Rows are told from the inbox's other buttons by the colon and space in their names.
  const rows = inbox.getByRole("button", { name: /: / });
  const older = inbox.getByRole("button", { name: "Load older notifications" });
  await expect(inbox.getByText("Inbox · 5 unread")).toBeVisible();
  await expect(rows).toHaveCount(20);

  await trial.post("faults", { path: "staffNotifications.list", kind: "status", status: 500, times: 2 });
  await older.click();
  await expect(inbox.getByText("Older notifications could not be loaded. Try again.")).toBeVisible();
  await older.click();
  await expect(rows).toHaveCount(40);
  await expect(inbox.getByText("Older notifications could not be loaded. Try again.")).toBeHidden();

  // The inbox is read again while the answer is on its way, and can't be read after it.
  const { promise: late, resolve: letAnswerCome } = Promise.withResolvers<void>();
  await page.route(/staffNotifications\/markRead/, async (route) => {
    // The server handles the request here and has marked the notification; the page gets the
    // answer only after the list was read again and the test lets it go.
    const response = await route.fetch();
    await readAgain(page);
    await late;
    await route.fulfill({ response });
  });
  await rows.first().click();
  await expect(inbox.getByText("Inbox · 4 unread")).toBeVisible();
  // Has to be set before the answer is released, or a reading of the list could correct the count
  // and hide a mistake made from the answer.
  await trial.post("faults", { path: "staffNotifications.list", kind: "status", status: 500, times: 1000 });
  letAnswerCome();
  // Still both pages of 20: neither the new reading nor the late answer may drop the older rows.
  await expect(rows).toHaveCount(40);
  await inbox.getByRole("radio", { name: "Unread" }).click();
  await expect(rows).toHaveCount(4);

  // The answer alone tells it while the list can't be read again.
  await rows.first().click();
  await expect(inbox.getByText("Inbox · 3 unread")).toBeVisible();
  await inbox.getByRole("button", { name: "Mark all read" }).click();
  await expect(inbox.getByText("3 notifications marked read.")).toBeVisible();
  await expect(inbox.getByText("Every notification on the loaded pages is read.")).toBeVisible();
  await inbox.getByRole("radio", { name: "All" }).click();
  await expect(rows).toHaveCount(20);
  // With nothing unread, the heading loses its number, hence the exact match.
  await expect(inbox.getByText("Inbox", { exact: true })).toBeVisible();
  await expect(page.getByText(/^What was saved is recorded/)).toBeHidden();
});

test("reception has no access to the inbox, and the server is not asked for it", async ({ page, trial }) => {
  await signIn(page, trial, "reception@tovrek.test");
  await page.goto(INBOX);
  await expect(page.getByText(/^Staff notifications is not shared with your staff account\./)).toBeVisible();
  // Asks for the calls of all paths and filters them, so a request that was merely refused would
  // count as well.
  expect((await sentCalls(trial)).filter(({ path }) => path.startsWith("staffNotifications"))).toEqual([]);
});
