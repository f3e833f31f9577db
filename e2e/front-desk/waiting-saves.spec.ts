/*
 * Journeys of a phone that took in members, check-ins and payments without a network and is now
 * sending them, with some calls held back or refused on the way. The helpers bring the desk
 * offline, make the entries and end on the member's record, so that they can follow one another.
 * Which call is held decides what the server knows at each moment, and the faults are therefore
 * set before the network returns. What the phone still holds and what the server already has must
 * show as one member and one visit.
 */
import type { Page } from "@playwright/test";
import { button, fill, panel, press, sheet } from "../controls";
import { actAs } from "../gym-calls";
import { expect, type Trial, test } from "../journey";
import { openTab } from "../open-tab";
import { anActiveMember, newVisitsOf, openSyncedDesk, pressCheckIn, type StoredMember, type StoredVisit, searchMembers } from "./desk";

test.use({ withinDay: true });

/* The network is back, or was for a moment, and what was entered without it is not all sent yet. */

const NAME = "Zubin Quartermaine";
/**
 * Looks on the server by name and gives all that match, so a member who was sent twice shows as a
 * second entry.
 */
const stored = async (trial: Trial) => (await trial.get<StoredMember[]>("records?kind=members")).filter(({ displayName }) => displayName === NAME);
/**
 * Refuses for so many times that the hold lasts until "faults" is posted without a body.
 */
const hold = (trial: Trial, path: string) => trial.post("faults", { path, kind: "status", status: 503, times: 1000 });

/** Ends with the empty form for a new member, on a phone that holds the application's files and the gym. */
async function openDeskOffline(page: Page, trial: Trial): Promise<void> {
  await openSyncedDesk(page, trial);
  await openTab(page, "Members");
  await expect(page.getByText(/saved on this phone/)).toBeVisible();
  await page.evaluate(() => navigator.serviceWorker.ready);
  // Just the browser loses its network; calls through the trial still reach the server. The copy
  // of the gym and the service worker must be there first, as neither can be fetched afterwards.
  await page.context().setOffline(true);
}

/**
 * The same label is pressed twice: first to open the form, then to send it. Further fields are
 * given by their labels.
 */
async function addMember(page: Page, more: Record<string, string> = {}): Promise<void> {
  await press(page, "Add member");
  await fill(page, { "Member name (required)": NAME, ...more });
  await press(page, "Add member");
  await expect(page.getByRole("heading", { name: "Member record" })).toBeVisible();
}

/**
 * Starts and ends on the member's record. The outcome tells where the check-in went: to the phone
 * by default, or to the server when the caller says so.
 */
async function checkIn(page: Page, outcome = "Saved on this phone"): Promise<void> {
  await pressCheckIn(page);
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await press(page, "Record live check-in");
  await expect(page.getByRole("region", { name: outcome, exact: true })).toBeVisible();
  await press(page, "Back to member details");
}

async function expectCheckedIn(page: Page): Promise<void> {
  await expect(panel(page, "Today at this gym")).toContainText("In the gym now");
  // Exactly one: a visit that waits on the phone and the same visit from the server must not stand
  // side by side.
  await expect(page.getByText("Open now")).toHaveCount(1);
}

test("whoever was checked in without a network is checked in for the desk, also while the server does not take the visit yet", async ({ page, trial }) => {
  await openDeskOffline(page, trial);
  const member = await anActiveMember(trial);
  const visits = await newVisitsOf(trial, member.id);
  await searchMembers(page, member.memberNumber);
  await page.getByRole("button", { name: new RegExp(`, ${member.memberNumber}, `) }).click();
  await checkIn(page);
  // Set while the phone is still offline; later, the visit could slip through before the hold.
  await hold(trial, "attendanceVisits.recordOffline");
  await page.context().setOffline(false);
  // What only the server knows tells that the record is its own.
  await expect(panel(page, "Referral")).toBeVisible();
  await expectCheckedIn(page);
  await trial.post("faults");
  await expect.poll(visits).toHaveLength(1);
  // Asked again after the server has the visit, since the change from the phone's entry to the
  // server's must not lose or double it.
  await expectCheckedIn(page);
  await button(page, /^Check out/).click();
  await expect(page.getByText("Open now")).toHaveCount(0);
  expect(await visits()).toMatchObject([{ checkedOutAt: expect.any(String) }]);
});

test("a new member who was sent without the check-in is found once, and checked in, when the network goes again", async ({ page, trial }) => {
  await openDeskOffline(page, trial);
  await addMember(page);
  await checkIn(page);
  // The creation of the member is not held, so the member gets through while the visit stays
  // behind. With the pull held too, the phone can't get the new member by a sync.
  for (const path of ["attendanceVisits.recordOffline", "staffSync.pull"]) await hold(trial, path);
  await page.context().setOffline(false);
  // The network may go again only after the server has the member, or this would be the plain
  // offline case.
  await expect.poll(() => stored(trial)).toHaveLength(1);
  await expect(panel(page, "Referral")).toBeVisible();
  await page.context().setOffline(true);
  await expectCheckedIn(page);
  await press(page, "Back to members");
  await searchMembers(page, NAME);
  // A click needs exactly one match, so a member listed twice, once as waiting and once as sent,
  // would fail here.
  await page.getByRole("button", { name: new RegExp(`^${NAME}`) }).click();
  await expectCheckedIn(page);

  await trial.post("faults");
  await page.context().setOffline(false);
  const [member] = await stored(trial);
  // Filtered by the id that the server gave: the visit was entered before that id was known here
  // and still has to reach this member.
  const visits = async () => (await trial.get<StoredVisit[]>("records?kind=visits")).filter(({ memberId }) => memberId === member!.id);
  await expect.poll(visits).toHaveLength(1);
});

test("a check-in that was confirmed only when asked for again also counts without a network", async ({ page, trial }) => {
  await openSyncedDesk(page, trial);
  await openTab(page, "Members");
  await page.evaluate(() => navigator.serviceWorker.ready);
  const { memberNumber } = await anActiveMember(trial);
  await searchMembers(page, memberNumber);
  const row = page.getByRole("button", { name: new RegExp(`, ${memberNumber}, `) });
  await row.click();
  // Without a sync the phone can know of the visit only from the check-in itself.
  await hold(trial, "staffSync.pull");
  // The first answer is a conflict and the fault is then used up, so the check-in has to be
  // confirmed by a further request.
  await trial.post("faults", { path: "attendanceVisits.record", kind: "late-status", status: 409, times: 1 });
  await checkIn(page, "Live check-in recorded");
  await page.context().setOffline(true);
  await press(page, "Back to members");
  await row.click();
  await expectCheckedIn(page);
});

test("a new member who waits can leave and pay, and what is typed for them stays when they are sent", async ({ page, trial }) => {
  await openDeskOffline(page, trial);
  await addMember(page);
  await checkIn(page);
  await hold(trial, "members.create");
  await page.context().setOffline(false);
  // Here the server has told who asks, and still can't tell anything of the member.
  await page.reload();
  // The visit that is checked out here still waits on the phone, as its member has not been sent.
  await button(page, /^Check out/).click();
  await expect(button(page, /^Check out/)).toHaveCount(0);
  await press(page, "Payment");
  await expect(page.getByText(`${NAME} (number assigned when sent)`)).toBeVisible();
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await page.getByLabel("Reported amount in INR").fill("4500");
  await press(page, "Record pending report");
  await expect(panel(page, "Saved on this phone")).toBeVisible();
  await page.goBack();

  await press(page, "Edit");
  const phone = sheet(page, "Edit member").getByLabel("Phone", { exact: true });
  await phone.fill("+919800000001");
  await press(page, "Save changes");
  // The change is turned down and the sheet stays open, with the number still in it for the next
  // try.
  await expect(page.getByText("This new member waits on this phone to be sent. Try again once they are.")).toBeVisible();
  await trial.post("faults");
  // Attached is enough, because the sheet is still open over the record.
  await expect(panel(page, "Referral")).toBeAttached();
  // Pressed again without typing: the number that is stored below can come only from what was kept
  // in the sheet.
  await press(page, "Save changes");
  await expect(phone).toHaveCount(0);
  const [member] = await stored(trial);
  expect(member).toMatchObject({ phone: "+919800000001" });
  // The member may wait until another day.
  const reports = () => trial.get<{ memberId: string; reportedMoneyAt: string | null }[]>("records?kind=paymentReports");
  // The Z at the end marks a time in UTC. A cash report that waited has to carry its time of
  // payment, which would otherwise be lost by the wait.
  await expect.poll(async () => (await reports()).find(({ memberId }) => memberId === member!.id)?.reportedMoneyAt).toMatch(/Z$/);
});

test("a new member whose number a colleague has given out meanwhile is added, checked in and paid for again, by what their refused saves say", async ({
  page,
  trial,
  playwright,
}) => {
  // Goes from the member's record and back to it, as the check-in does.
  const pay = async (outcome: string) => {
    await press(page, "Payment");
    await page.getByRole("radio", { name: "Marine Drive" }).click();
    await page.getByLabel("Reported amount in INR").fill("4500");
    await press(page, "Record pending report");
    await expect(panel(page, outcome)).toBeVisible();
    await page.goBack();
  };
  const openAttention = async () => {
    await openTab(page, "More");
    await page.getByRole("link", { name: /^Needs attention/ }).click();
  };
  // Discarding takes a second press to confirm, and the card has to be gone before the next one is
  // handled.
  const discard = async (title: string) => {
    await button(panel(page, title), "Discard…").click();
    await press(page, "Discard this save");
    await expect(panel(page, title)).toHaveCount(0);
  };
  const phone = "+919800000001";
  await openDeskOffline(page, trial);
  await addMember(page, { "Member number (optional)": "7001", "Mobile number (optional)": phone });
  await checkIn(page);
  await pay("Saved on this phone");
  // The colleague has a request context apart from the page's, so they reach the server while the
  // phone is offline.
  const colleague = await actAs(await playwright.request.newContext(), trial, "owner@tovrek.test");
  // Takes 7001 while the phone still holds its own member with that number, so the phone's save is
  // refused once the network is back.
  await colleague("members.create", { displayName: "Nadia Quill", memberNumber: "7001", requestKey: crypto.randomUUID() });
  await page.context().setOffline(false);

  await openAttention();
  // The number typed for the member must be readable on the card, since it has to be entered again
  // by hand.
  await expect(panel(page, "New member")).toContainText(phone);
  await expect(panel(page, "New member")).toContainText("Add the member again with another number, then discard this save.");
  await press(page, "Back to live staff home");
  await page.getByRole("tab", { name: "Members" }).click();
  // The tab still shows the refused member's record; the button for a new member is on the list
  // behind it.
  await press(page, "Back to members");
  await addMember(page, { "Member number (optional)": "7002", "Mobile number (optional)": phone });
  await openAttention();
  // The check-in and the cash report belonged to this save. With it gone they have no member to go
  // to, and their cards must say for whom to record them again.
  await discard("New member");
  for (const title of ["Check-in", "Cash report"]) {
    // Labels and values follow each other without spaces, because the text of neighbouring
    // elements is read as one string.
    await expect(panel(page, title)).toContainText(`Member${NAME}BranchMarine Drive`);
    await expect(panel(page, title)).toContainText("record this for them, then discard this save.");
  }
  await expect(panel(page, "Cash report")).toContainText("₹4,500.00");
  await press(page, "Back to live staff home");
  // The tab was left on the record of the member with 7002, so the check-in can start there
  // directly.
  await page.getByRole("tab", { name: "Members" }).click();
  await checkIn(page, "Live check-in recorded");
  await pay("Recorded");
  await openAttention();
  for (const title of ["Check-in", "Cash report"]) await discard(title);
  await expect(page.getByText("All clear", { exact: true })).toBeVisible();

  // The second part must be empty: the discarded save made no member of the same name.
  const [member, ...others] = await stored(trial);
  expect([member!.memberNumber, others]).toEqual(["7002", []]);
  for (const kind of ["visits", "paymentReports"]) {
    const records = await trial.get<{ memberId: string }[]>(`records?kind=${kind}`);
    // One visit and one payment, those entered again; the discarded ones must not have been sent
    // for this member as well.
    expect(records.filter(({ memberId }) => memberId === member!.id)).toHaveLength(1);
  }
});
