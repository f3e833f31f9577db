/*
 * Tests checking in by a member's pass, typed in or held before a camera. The shared set-up issues
 * a new pass through the API and remembers the visits stored until then, so that each test can
 * count just the ones its scans added. Around that, answers are lost or refused on purpose, and
 * the request keys show whether a try was a repeat of the last request or a new one.
 */
import type { Page } from "@playwright/test";
import { withCameraShowing } from "../camera-film";
import { button } from "../controls";
import { anActiveMember, type StoredMember } from "../front-desk/desk";
import { callsOf } from "../gym-calls";
import { expect, type Trial, test } from "../journey";
import { openNewMember } from "../members/open-member";
import { sentKeys } from "../sent-calls";
import { card, openDay } from "./attendance-desk";

const WARNING = "Outside this membership plan's branch coverage. Check-in is allowed and recorded.";

/** The page of somebody at the desk, a member who has not come lately, and their new pass. */
async function openWithPass(page: Page, trial: Trial, pick: (member: StoredMember) => boolean = () => true) {
  const day = await openDay(page, trial);
  const { gymId, desk } = day;
  // Members with any pass event are passed over, because the pass below is issued with null as the
  // expected last event.
  const held = new Set((await trial.get<{ memberId: string }[]>("records?kind=memberPassEvents")).map(({ memberId }) => memberId));
  const member = await anActiveMember(trial, (one) => !held.has(one.id) && pick(one));
  const call = callsOf(page.request, trial, gymId);
  // The assignment is read from the server first, since both pass calls name the one they expect.
  const { assignmentId } = await call("attendanceVisits.context");
  const fence = { expectedAssignmentId: assignmentId, memberId: member.id };
  const { token, event } = await call("memberPasses.issue", { ...fence, expectedEventId: null, requestKey: "journey-issue" });
  // Left for the test to call when it wants the pass to stop working; it names the issuing event
  // as the last one, so it fits only while nothing else has happened to the pass.
  const revoke = () => call("memberPasses.revoke", { ...fence, action: "revoke", passId: event.id, expectedEventId: event.id, requestKey: "journey-revoke" });
  const before = new Set((await desk.visits()).map(({ id }) => id));
  // Compares by id with the visits noted above, in whatever branch, and fetches anew on each call.
  const newVisits = async () => (await desk.visits()).filter(({ id }) => !before.has(id));
  return { ...day, member, token, revoke, newVisits };
}

test("a typed pass is recorded once although its answer was lost, and refused in plain words once it is revoked", async ({ page, trial }) => {
  const { member, token, revoke, newVisits } = await openWithPass(page, trial);
  await button(page, "Scan pass").click();
  const sheet = page.getByRole("dialog");
  const field = sheet.getByRole("textbox", { name: "Pass token" });
  // The space at the end is meant: a pass pasted with one must still be recognized.
  await field.fill(`${token} `);
  await trial.post("faults", { path: "attendanceVisits.scanPass", kind: "lost-answer", times: 1 });
  await field.press("Enter");
  await expect(sheet.getByText("Tovrek could not be reached. Check your connection and try again.")).toBeVisible();
  // Asks for the outcome of the scan already sent. The replayed result and the single new visit
  // show that nothing was recorded a second time.
  await sheet.getByRole("button", { name: "Check saved result" }).click();
  await expect(sheet.getByText(`Saved scan replayed: ${member.displayName} · ${member.memberNumber}`)).toBeVisible();
  expect((await newVisits()).map(({ memberId }) => memberId)).toEqual([member.id]);

  await sheet.getByRole("button", { name: "Scan next" }).click();
  // Revoked behind the back of the open sheet, which therefore has to learn of it from the
  // server's refusal.
  await revoke();
  await field.fill(token);
  await field.press("Enter");
  await expect(sheet.getByText("Pass not recognized. Ask the member to show the current pass and scan again.")).toBeVisible();
  await sheet.getByRole("radio", { name: "Old Market Road (closed)" }).click();
  await sheet.getByRole("button", { name: "Scan pass" }).click();
  await expect(sheet.getByText("Choose a live branch of this gym before scanning.")).toBeVisible();
  await sheet.getByRole("button", { name: "Close" }).click();
  await expect(card(page, member.displayName)).toBeVisible();
  // Still the one visit from the start: neither the revoked pass nor the closed branch has added
  // any.
  expect(await newVisits()).toHaveLength(1);
});

test("a pass that is held before the camera is recorded once, however long it stays there", async ({ page, trial }) => {
  const { member, token, newVisits } = await openWithPass(page, trial);
  // The camera's picture belongs to a browser of its own, so the desk is opened and signed in
  // there again, while the pass comes from the first page.
  await withCameraShowing(token, async (browser) => {
    // The permission is granted beforehand, so no prompt stands in the way of the camera.
    const desk = await (await browser.newContext({ baseURL: trial.origin, permissions: ["camera"] })).newPage();
    await openDay(desk, trial);
    await button(desk, "Scan pass").click();
    await expect(desk.getByText(`Visit recorded: ${member.displayName} · ${member.memberNumber}`)).toBeVisible();
    // The code is still in front of the camera at this point, and yet only one request may have
    // gone out.
    expect(await sentKeys(trial, "attendanceVisits.scanPass")).toHaveLength(1);
    await button(desk, "Scan next").click();
    await expect(desk.getByLabel("Camera")).toBeVisible();
    // Typing the same pass after "Scan next" is a deliberate second scan: it is recorded as well,
    // with a hint, which makes two visits.
    await desk.getByRole("textbox", { name: "Pass token" }).fill(token);
    // The button that opened the sheet has the same name, so the last one is taken.
    await button(desk, "Scan pass").last().click();
    await expect(desk.getByText("Hint: this member already checked in today at this branch.")).toBeVisible();
    expect(await newVisits()).toHaveLength(2);
  });
});

test("after a code that is no pass, what sets the camera going again is in view", async ({ trial }) => {
  await withCameraShowing("https://gym.example", async (browser) => {
    // A small phone's screen, where the button could easily end up below the edge.
    const desk = await (await browser.newContext({ baseURL: trial.origin, permissions: ["camera"], viewport: { width: 360, height: 640 } })).newPage();
    await openDay(desk, trial);
    await button(desk, "Scan pass").click();
    await expect(desk.getByText("Pass not recognized. Ask the member to show the current pass and scan again.")).toBeVisible();
    // A ratio of 1 asks for the whole button; by default a sliver of it would do.
    await expect(button(desk, "Scan again")).toBeInViewport({ ratio: 1 });
  });
});

test("after a change of the staff assignment the same pass goes out again as it was, and a new scan is a new request", async ({ page, trial }) => {
  const { token, newVisits } = await openWithPass(page, trial);
  await button(page, "Scan pass").click();
  const sheet = page.getByRole("dialog");
  await sheet.getByRole("textbox", { name: "Pass token" }).fill(token);
  // Twice, so that the first scan and its repeat are both refused and the third one reaches the
  // server's normal answer.
  const fault = { path: "attendanceVisits.scanPass", kind: "status", status: 409, code: "CONFLICT", error: "staff assignment changed", times: 2 };
  await trial.post("faults", fault);
  const scan = sheet.getByRole("button", { name: "Scan pass" });
  await scan.click();
  await expect(sheet.getByText("Your staff assignment changed after this request was prepared.")).toBeVisible();
  await scan.click();
  // The message is already there from the first try and cannot tell when the second has gone out,
  // so the keys are counted instead.
  await expect.poll(async () => (await sentKeys(trial, "attendanceVisits.scanPass")).length).toBe(2);
  await sheet.getByRole("button", { name: "Start a new scan" }).click();
  await scan.click();
  await expect(sheet.getByText(/^Visit recorded: /)).toBeVisible();
  const [first, second, third] = await sentKeys(trial, "attendanceVisits.scanPass");
  // The second try repeats the key of the first, and the scan begun anew has another.
  expect([second === first, third === first]).toEqual([true, false]);
  // The two refused tries left nothing behind; the visit is from the third.
  expect(await newVisits()).toHaveLength(1);
});

test("outside the plan's branches a scan is recorded with its warning", async ({ page, trial }) => {
  const branches = await trial.get<{ id: string; name: string }[]>("records?kind=branches");
  const revisions = await trial.get<{ id: string; scope: string }[]>("records?kind=planRevisions");
  // The member's home is Fort Kochi and the plan covers the home branch alone, so a scan at Marine
  // Drive, where the desk is opened, falls outside it.
  const { memberId, call } = await openNewMember(page, trial, { homeBranchId: branches.find(({ name }) => name === "Fort Kochi")!.id });
  await call("membershipPeriods.create", { memberId, planRevisionId: revisions.find(({ scope }) => scope === "home")!.id });
  // Narrows the choice to the member just made; another one's plan might cover this branch.
  const { token, newVisits } = await openWithPass(page, trial, ({ id }) => id === memberId);
  await button(page, "Scan pass").click();
  const sheet = page.getByRole("dialog");
  await sheet.getByRole("textbox", { name: "Pass token" }).fill(token);
  await sheet.getByRole("button", { name: "Scan pass" }).click();
  await expect(sheet.getByText(WARNING)).toBeVisible();
  // The visit is stored with the scope it fell outside of, so the warning is on record and not
  // just on the screen.
  expect((await newVisits()).map(({ outsideScope }) => outsideScope)).toEqual(["home"]);
});
