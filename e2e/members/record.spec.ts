/*
 * Takes a member's record through the desk's daily work: editing, measuring, archiving, passes,
 * missed visits, payments and notes. Actions are made on the screen while faults, held requests or
 * a cut network disturb them, and the stored rows then show whether each was kept once. Direct
 * calls prepare data or play a colleague, and they run in the session of the page they came from.
 * Where order matters, a hold or fault is set before the press and released after the competing
 * step.
 */
import type { Page } from "@playwright/test";
import { button } from "../controls";
import { openSyncedDesk, type StoredMember, type StoredVisit, waitForSync } from "../front-desk/desk";
import { holdRequests } from "../hold-requests";
import { expect, type Trial, test } from "../journey";
import { sentCalls } from "../sent-calls";
import { openNewMember, signInToGym } from "./open-member";

/**
 * The trial gives the rows of all members, so they are narrowed here. Their stored order is kept,
 * which the search for the newest pass event relies on.
 */
const recordsOf = async <Row extends { memberId: string }>(trial: Trial, kind: string, memberId: string) =>
  (await trial.get<Row[]>(`records?kind=${kind}`)).filter((row) => row.memberId === memberId);

test("the desk changes a member, measures and archives; each step is there once, also when its answer was lost", async ({ page, trial }) => {
  const { memberId } = await openNewMember(page, trial, { phone: "+91 12345 67890" });
  await button(page, "Hide number").click();
  // Hiding leaves the country code and the last three digits: +91 12345 67890 is shown as +91
  // ••••• ••890.
  await expect(page.getByRole("link", { name: "Call +91 ••••• ••890" })).toBeVisible();
  await expect(button(page, "WhatsApp")).toBeHidden();
  await button(page, "Show number").click();
  await expect(button(page, "WhatsApp")).toBeVisible();

  await button(page, "Edit").click();
  const edit = page.getByRole("dialog", { name: "Edit member" });
  await edit.getByLabel("Phone").fill("");
  await edit.getByRole("radio", { name: "Fort Kochi" }).click();
  // Contact details and home branch are saved by separate calls. Refusing the second one leaves
  // the edit half done, and the form must say which half was kept.
  await trial.post("faults", { path: "members.changeHomeBranch", kind: "status", status: 409, times: 1 });
  await edit.getByRole("button", { name: "Save changes" }).click();
  await expect(edit.getByText("Contact details were saved, but the home branch was not changed.")).toBeVisible();
  // The same button finishes the rest: the branch is changed now, and the emptied phone number
  // stays saved.
  await edit.getByRole("button", { name: "Save changes" }).click();
  await expect(edit).toBeHidden();
  await expect(page.getByText(/ · Fort Kochi$/)).toBeVisible();
  // The phone number was cleared in the form, so there is nothing left to call.
  await expect(page.getByRole("link", { name: /^Call/ })).toBeHidden();

  await button(page, "Record measurement").click();
  const measure = page.getByRole("dialog", { name: "Record a measurement" });
  await measure.getByLabel("Weight (kg, required)").fill("72.5");
  // The measurement may have been stored although the form hears nothing, so the form stays open
  // for another try.
  await trial.post("faults", { path: "bodyMeasurements.create", kind: "lost-answer", times: 1 });
  await measure.getByRole("button", { name: "Save measurement" }).click();
  await expect(measure.getByText(/^May have been saved/)).toBeVisible();
  // Pressed twice in quick succession on top of the attempt whose answer was lost. Three presses
  // must still end in one stored measurement, as the count below checks.
  await measure.getByRole("button", { name: "Save measurement" }).dblclick();
  await expect(measure).toBeHidden();
  await expect(page.getByRole("button", { name: /^Correct the/ })).toHaveCount(1);
  expect(await recordsOf(trial, "bodyMeasurements", memberId)).toHaveLength(1);
  await page.getByRole("button", { name: /^Correct the/ }).click();
  await page.getByLabel("Weight (kg, required)").fill("73");
  await button(page, "Save correction").click();
  await page.getByRole("button", { name: /^History of the/ }).click();
  // Corrections are numbered apart from the first entry, so the first change is Correction 1 and
  // becomes the current one.
  await expect(page.getByText("Correction 1 (current)")).toBeVisible();
  await button(page, "Close").click();

  const inDialog = (name: string) => page.getByRole("alertdialog").getByRole("button", { name, exact: true });
  // Without an answer the page can't know whether the member was archived, so it says "may have
  // been" and leaves Archive open for a second try.
  await trial.post("faults", { path: "members.archive", kind: "no-answer", times: 1 });
  await button(page, "Archive").click();
  await inDialog("Archive").click();
  await expect(page.getByRole("alert").filter({ hasText: /^May have been saved/ })).toBeVisible();
  await button(page, "Archive").click();
  await inDialog("Archive").click();
  await expect(button(page, "Restore")).toBeVisible();
  // An archived member can't be checked in or measured. Restoring must bring the check-in back.
  await expect(button(page, "Check in")).toBeHidden();
  await expect(page.getByText("Measurements cannot be added for an archived member.")).toBeVisible();
  await button(page, "Restore").click();
  await inDialog("Restore").click();
  await expect(button(page, "Check in")).toBeVisible();
});

test("a pass lets its member in until it is revoked, and its token is shown once", async ({ page, trial }) => {
  const { memberId, call, open } = await openNewMember(page, trial);
  // The record is read anew meanwhile. The token, which nobody can ask for again, stays, also when that read fails.
  await trial.post("faults", { path: "memberPasses.list", kind: "no-answer", times: 1000 });
  // Two quick presses must lead to one sheet, since the locator below would fail if two dialogs
  // had that name.
  await button(page, "Issue pass").dblclick();
  const sheet = page.getByRole("dialog", { name: "Pass token" });
  // The panel behind is gone because its list can't be read. This makes sure the token outlives a
  // failed read and not just a slow one.
  await expect(page.getByText("Member passes", { exact: true })).toBeHidden();
  // Posted without a body, this ends the failing reads set above. The active pass further down
  // could not be shown otherwise.
  await trial.post("faults");
  // Has to be read while the sheet is open, as closing it takes the token off the screen for good.
  // The scans below use it.
  const token = await sheet.getByText(/^tvkp1_/).innerText();
  await sheet.getByRole("button", { name: "Print / Share pass" }).click();
  await expect(sheet.getByRole("button", { name: "Print / Share pass" })).toBeEnabled();
  await expect(sheet.getByRole("alert")).toBeHidden();
  await sheet.getByRole("button", { name: "Done" }).click();
  await expect(page.getByText(token)).toBeHidden();
  await open();
  await expect(page.getByText("Active pass")).toBeVisible();

  // Needs the record to be open, because the gym is taken from the page's address.
  const { assignmentId } = await contextOf(page, trial);
  const [branch] = await trial.get<{ id: string }[]>("records?kind=branches");
  // The request key differs from scan to scan, so the second one is a scan of its own and not a
  // repeat of the first.
  const scan = (requestKey: string) => call("attendanceVisits.scanPass", { token, branchId: branch!.id, expectedAssignmentId: assignmentId, requestKey });
  await scan("scan-first");
  expect(await recordsOf(trial, "visits", memberId)).toHaveLength(1);
  await button(page, "Revoke pass").click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Revoke" }).click();
  await expect(button(page, "Issue new pass")).toBeVisible();
  // Matches the error text that call builds from the status. Only a 4xx answer passes, so a server
  // failure would not be mistaken for a refusal.
  await expect(scan("scan-second")).rejects.toThrow(/answered 4/);
  // Revoking the pass stops further entries but leaves the visit already begun untouched.
  await expect(page.getByText("Checked in", { exact: true })).toBeVisible();

  // Rows come oldest first, so the reversed list starts with the latest event, here the
  // revocation. The colleague's pass has to name it as the event it follows.
  const [newest] = (await recordsOf<{ id: string; memberId: string }>(trial, "memberPassEvents", memberId)).toReversed();
  // The colleague's pass comes after the press, whatever the page reads, and before what the press sends.
  const letIssue = await holdRequests(page, "**/memberPasses/issue*");
  await button(page, "Issue new pass").click();
  // Awaited while the page's own request is still held, so it has to go past the page. Being
  // first, it makes the page's expected event out of date.
  await call("memberPasses.issue", { memberId, expectedAssignmentId: assignmentId, expectedEventId: newest!.id, requestKey: "pass-of-a-colleague" });
  letIssue();
  await expect(page.getByText("The pass was not issued. Refresh and try again.").first()).toBeVisible();
  // The refusal must not hide that a pass exists: the colleague's one is shown as active.
  await expect(page.getByText("Active pass")).toBeVisible();
});

/** The last period is over, and no grant stands in for it. */
async function anExpiredMember(trial: Trial): Promise<StoredMember> {
  const periods = await trial.get<{ memberId: string; lastValidDate: string }[]>("records?kind=membershipPeriods");
  const grants = await trial.get<{ memberId: string }[]>("records?kind=accessGrants");
  // Two days back leaves room for differences between time zones. The values are compared as text:
  // with a limit of 2025-05-08T12:00, a period ending 2025-05-09 sorts after it and still covers,
  // while one ending 2025-05-08 sorts before it and is over.
  const lately = new Date(Date.now() - 2 * 86_400_000).toISOString();
  // A grant counts whatever its dates, so that members who have ever had one are left out
  // altogether.
  const covered = new Set([...periods.filter(({ lastValidDate }) => lastValidDate > lately), ...grants].map(({ memberId }) => memberId));
  // Members without any period are left out too, as theirs never ended.
  const known = new Set(periods.map(({ memberId }) => memberId));
  const members = await trial.get<StoredMember[]>("records?kind=members");
  // Assumes that the sample data holds at least one such member. Without one the tests that follow
  // would fail on an undefined value.
  return members.find(({ id, status }) => status === "active" && known.has(id) && !covered.has(id))!;
}

/** Read as the application reads it: the procedure is declared as a GET. */
async function contextOf(page: Page, trial: Trial): Promise<{ assignmentId: string }> {
  // The record is opened with the gym in the query, so this is the gym whose assignment is read.
  // The helper that posts procedures can't be used for a GET.
  const businessId = new URL(page.url()).searchParams.get("businessId") ?? "";
  const response = await page.request.get(`${trial.origin}/api/v1/rpc/attendanceVisits/context`, {
    headers: { "expo-origin": "tovrek://", "x-tovrek-business-id": businessId },
  });
  return (await response.json()).json;
}

test("without a network the phone's copy is the record; a missed visit waits, arrives once, and what needs the server says so", async ({
  page,
  trial,
  context,
}) => {
  // Must be complete before the network is cut, as the phone's copy is what the record is drawn
  // from afterwards.
  const { gymId } = await openSyncedDesk(page, trial, "owner@tovrek.test");
  const expired = await anExpiredMember(trial);
  // The member may have visits from the sample data, so the check at the end counts from here.
  const before = (await recordsOf<StoredVisit>(trial, "visits", expired.id)).length;

  await page.goto(`/staff/live/members/${expired.id}?businessId=${gymId}`);
  await expect(page.getByText("Entry not allowed")).toBeVisible();
  // Aborts the calls to the server only. The page itself can still be loaded, so the reload below
  // shows a start without data from the network.
  await context.route("**/api/**", (request) => request.abort());
  await page.reload();
  await expect(page.getByRole("heading", { name: expired.displayName })).toBeVisible();
  await expect(page.getByText("Offline. Every save below stays on this phone until online.")).toBeVisible();
  await expect(page.getByText("Ended", { exact: true }).first()).toBeInViewport();
  await expect(page.getByText(/^Measurements need a connection/)).toBeVisible();

  await button(page, "Record missed visit").click();
  const sheet = page.getByRole("dialog", { name: "Record missed visit" });
  await sheet.getByRole("radio", { name: "Marine Drive" }).click();
  // Chosen with a fixed time, since 07:15 today could still lie ahead when the test runs early.
  await sheet.getByRole("radio", { name: "Yesterday" }).click();
  await sheet.getByLabel("Attested arrival time, 24-hour HH:MM").fill("07:15");
  await sheet.getByLabel("Reason for the missed visit").fill("The queue was long");
  await sheet.getByRole("button", { name: "Record missed visit" }).click();
  // It is also read out there.
  await expect(sheet.getByText("Saved on this phone · will send when online", { exact: true }).first()).toBeVisible();
  await sheet.getByRole("button", { name: "Close" }).click();

  await button(page, "Archive").click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Archive" }).click();
  // Unlike the missed visit, archiving is not kept on the phone for later, so it gets the
  // uncertain message and not the one about sending when online.
  await expect(page.getByRole("alert").filter({ hasText: /^May have been saved/ })).toBeVisible();

  await context.unroute("**/api/**");
  await button(page, "Sync now").click();
  // Rows are counted only after the waiting visit has had its chance to be sent.
  await waitForSync(page);
  const visits = await recordsOf<StoredVisit & { retrospectiveReason: string }>(trial, "visits", expired.id);
  expect(visits).toHaveLength(before + 1);
  // The reason marks the visit entered offline. Together with the count above it shows that this
  // one arrived, and arrived once.
  expect(visits.filter(({ retrospectiveReason }) => retrospectiveReason === "The queue was long")).toHaveLength(1);
});

test("reception without the right to measure reads no measurements, and what arrives late leaves the actions where they are", async ({ page, trial }) => {
  const { gymId } = await openSyncedDesk(page, trial);
  const assignments = await trial.get<{ id: string; accountId: string; gymId: string }[]>("records?kind=staffAssignments");
  const reception = (await trial.get<{ id: string; email: string }[]>("records?kind=accounts")).find(({ email }) => email === "reception@tovrek.test")!;
  // Matched by account and gym together, because the same account could hold assignments in other
  // gyms.
  const { id: assignmentId } = assignments.find((one) => one.accountId === reception.id && one.gymId === gymId)!;
  // The owner signs in elsewhere, so the synced session in the page stays as it is while the right
  // is taken away.
  const owner = await page.context().browser()!.newContext();
  const { call } = await signInToGym(await owner.newPage(), trial, "owner@tovrek.test");
  await call("measurementPermissions.set", { assignmentId, canRecord: false });
  await owner.close();

  const [paid] = await trial.get<{ memberId: string }[]>("records?kind=paymentReports");
  // Three seconds are long enough for the actions to be drawn before the payment history arrives.
  // The member is taken from the payment reports so that this history has something to show.
  await trial.post("faults", { path: "membershipPayments.memberHistory", kind: "delay", ms: 3000, times: 1 });
  await page.goto(`/staff/live/members/${paid!.memberId}?businessId=${gymId}`);
  await expect(button(page, "Check in")).toBeVisible();
  const place = await button(page, "Check in").boundingBox();
  await expect(page.getByText(/^Measurements are personal health data/)).toBeVisible();
  // Compares position and size, so even a small shift caused by content that came in later would
  // fail.
  expect(await button(page, "Check in").boundingBox()).toEqual(place);
  // Hiding the values would not be enough. The page must not even have asked for the list.
  expect(await sentCalls(trial, "bodyMeasurements.list")).toEqual([]);
});

test("of a long history the newest entries are shown, the others after a tap, and a payment that waits leads to its approval", async ({ page, trial }) => {
  const { memberId, call, open } = await openNewMember(page, trial);
  const [branch] = await trial.get<{ id: string }[]>("records?kind=branches");
  const report = { memberId, receivingBranchId: branch!.id, currency: "INR", method: "upi", reportedMoneyAt: null, reportedExternalReference: null };
  // One more than the 50 entries the record shows, so the oldest, of ₹1, drops out. Amounts are in
  // paise: the last is 51 × 100 = 5100, which is ₹51. Waiting for each call keeps the order of the
  // entries certain.
  for (let number = 1; number <= 51; number += 1)
    await call("membershipPayments.report", { ...report, amountMinor: number * 100, requestKey: `paid-${number}` });
  for (let number = 1; number <= 50; number += 1) await call("memberNotes.create", { memberId, body: `Note ${number}`, requestKey: `note-${number}` });
  await open();
  await expect(page.getByText("No confirmed payment yet · 50 awaiting")).toBeVisible();
  await expect(page.getByText("Showing the 50 most recent entries. Older entries stay recorded.")).toBeVisible();
  // Five of the 50 are shown at first, which leaves the 45 named on the button below.
  await expect(page.getByRole("button", { name: /^Pending payment of/ })).toHaveCount(5);
  // Notes are shortened in the same way, and expanding the payments leaves them alone.
  await expect(button(page, "Edit note")).toHaveCount(5);
  await button(page, "Show 45 more payments").click();
  await expect(page.getByRole("button", { name: /^Pending payment of/ })).toHaveCount(50);
  // Finding the largest amount among them confirms that the newest payment was kept and the oldest
  // cut off.
  await page.getByRole("button", { name: "Pending payment of ₹51" }).click();
  await expect(page.getByText(/^₹51\.00 remaining of ₹51\.00/)).toBeVisible();
});

test("archiving shows that it is under way, and its member can be restored at once, however slow the rest of the record is", async ({ page, trial }) => {
  await openNewMember(page, trial);
  // The record has to be drawn before requests are held, so that what follows is about the
  // archiving alone.
  await expect(page.getByText("No notes on this member yet.")).toBeVisible();
  const answerSave = await holdRequests(page, "**/members/archive*");
  // Holds a part of the record that archiving doesn't need. It is released only at the very end,
  // so Restore has to appear without it.
  const answerRead = await holdRequests(page, "**/membershipInvoices/list*");
  const question = page.getByRole("alertdialog");
  await button(page, "Archive").click();
  await question.getByRole("button", { name: "Archive" }).click();
  await expect(question).toBeHidden();
  // The save is still held here, so this is the state in between: the question is closed and a
  // second press is not possible.
  await expect(button(page, "Archive")).toBeDisabled();
  answerSave();
  await button(page, "Restore").click();
  // Getting this far with the invoices unanswered proves that restoring doesn't wait for the whole
  // record to be read.
  await expect(question).toContainText("Restore this member?");
  answerRead();
});
