/*
 * Checks that a member's record and an open form both move on to the new day when midnight passes.
 * The member, a finished visit and a monthly period are set up through direct calls. The page is
 * then read, taken to the next day and read again, so each later check depends on what was read
 * before the change. At the end the stored visits are compared by gym date.
 */
import { button } from "../controls";
import type { StoredVisit } from "../front-desk/desk";
import { callsOf } from "../gym-calls";
import { expect, test } from "../journey";
import { moveToNextDay } from "../moment";
import { openNewMember, readAgain } from "./open-member";

test.use({ withinDay: true });

/**
 * The en-CA locale gives dates as YYYY-MM-DD. The fixed zone makes the day independent of the
 * machine: 20:00 UTC on 1 May is already 2 May here.
 */
const gymDate = (instant: string | number) => new Date(instant).toLocaleDateString("en-CA", { timeZone: "Asia/Kolkata" });

test("a member's record and the form for a missed visit, left open over night, know the new day", async ({ page, trial }) => {
  const { gymId, memberId, open } = await openNewMember(page, trial);
  const call = callsOf(page.request, trial, gymId);
  const { assignmentId: expectedAssignmentId } = await call("attendanceVisits.context");
  const [branch] = await call("branches.list");
  const visit = await call("attendanceVisits.record", { memberId, branchId: branch.id, expectedAssignmentId, requestKey: "journey-visit" });
  await call("attendanceVisits.checkOut", { memberId, visitId: visit.id, requestKey: "journey-check-out" });
  await call("membershipPeriods.create", { memberId, planKind: "monthly", startDate: gymDate(Date.now()), reason: "Came with a colleague" });
  await open();
  await expect(page.getByText("Visited today")).toBeVisible();
  const timeLeft = page.getByText(/^\d+ days left$/);
  // Read from the screen, so the check after midnight is relative: 30 must become 29, whatever the
  // length of the month.
  const daysLeft = Number.parseInt(await timeLeft.innerText(), 10);
  await button(page, "Record missed visit").click();
  const form = page.getByRole("dialog", { name: "Record missed visit" });
  await expect(form.getByRole("radio", { name: "Today" })).toBeChecked();

  await moveToNextDay(page);
  await trial.post("clock", { now: new Date().toISOString() });
  await readAgain(page);
  await expect(timeLeft).toHaveText(`${daysLeft - 1} days left`);
  // Attached is enough here, as the form is still open over the record.
  await expect(page.getByText("Not checked in")).toBeAttached();

  await form.getByRole("radio", { name: branch.name }).click();
  await expect(form.getByRole("radio", { name: "Today" })).toBeChecked();
  await form.getByLabel("Attested arrival time, 24-hour HH:MM").fill("0000");
  await form.getByLabel("Reason for the missed visit").fill("The queue was long");
  await form.getByRole("button", { name: "Record missed visit" }).click();
  await expect(form.getByText("Missed visit recorded", { exact: true })).toBeVisible();
  const visits = await trial.get<StoredVisit[]>("records?kind=visits");
  // Leaves out the visit recorded by call, so the comparison below also fails if the form stored
  // none or two.
  const missed = visits.filter((one) => one.memberId === memberId && one.id !== visit.id);
  expect(missed.map(({ arrivedAt }) => gymDate(arrivedAt))).toEqual([gymDate(Date.now())]);
  await trial.post("clock", { now: null });
});
