/*
 * Tests what the team pages say and send when rights, assignments or invitations change, above all
 * when the server's answer is missing, late or a refusal. Faults are set just before the button
 * that sends, so they hit the intended call. The screen is compared with `sentCalls`, which shows
 * what really went out. Together they hold the pages to reporting doubt as doubt, and to sending
 * nothing that nobody has reviewed.
 */
import { button, doubleTap, panel, sheet } from "../controls";
import { expect, test } from "../journey";
import { sentCalls } from "../sent-calls";
import { signIn } from "../sign-in";
import { openPermissions, openPerson, openTeam } from "./team-page";

test("a run that gets no clear answer stops there, and the page then shows what the server holds", async ({ page, trial }) => {
  await openTeam(page, trial);
  await openPermissions(page, "Divya Menon");
  await button(page, "Edit permissions").click();
  // `exact` is needed because Playwright otherwise matches names by substring and without regard
  // to case.
  const tick = (name: string) => page.getByRole("checkbox", { name, exact: true });
  // Held at both branches alone: the whole gym is another scope.
  await expect(tick("Correct an attendance record — All branches")).not.toBeChecked();
  // This right is held already, so the click takes it away, while the other three clicks add
  // something. The review therefore lists one removal among its four changes.
  await tick("Check members out — All branches").click();
  await tick("Check members in — All branches").click();
  await tick("Grant a member free trial — All branches").click();
  await tick("Can send announcements").click();
  await button(page, "Review changes").click();
  const review = sheet(page, "Review changes");
  await expect(review.getByText("4 changes to apply")).toBeVisible();
  await expect(review.getByText("Remove · Check members out — All branches")).toBeVisible();
  // The removal goes through another procedure and succeeds. The first grant then lands but
  // answers 503, which the page cannot tell from a failure. It stops there: 1 applied, 1 not
  // confirmed and 2 not sent make up the 4.
  await trial.post("faults", { path: "staffCapabilities.grant", kind: "late-status", status: 503, times: 1 });
  await button(review, "Apply 4 changes").click();

  const result = panel(page, "Result");
  await expect(result.getByText("1 applied, 1 not confirmed.")).toBeInViewport();
  await expect(result).toContainText("Check members in — All branches — This change may have been applied — check the grants before retrying.");
  await expect(result).toContainText("Not sent · Grant a member free trial — All branches");
  await expect(result).toContainText("Not sent · Announcements");
  // The missing space is right: the name and the scope sit in separate elements, and their texts
  // are joined without one. Check-in is listed although its answer was an error, so the panel
  // reflects the server's state and not the outcome of the run.
  await expect(panel(page, "General")).toContainText("Check members inAll branches");
  await expect(panel(page, "General")).not.toContainText("Check members out");
  expect(await sentCalls(trial, "announcements.setPermission")).toEqual([]);

  // What landed all the same counts as being there; after a reload there is no screen to go back to.
  await page.reload();
  await button(page, "Grant several permissions at once").click();
  const batch = sheet(page, "Grant several permissions");
  for (const power of ["Check members in", "Check members out", "Correct an attendance record"]) await batch.getByRole("checkbox", { name: power }).click();
  // Three permissions at one scope make 3. Check-in landed in the earlier run, so 1 is already
  // active and 2 remain to send.
  await expect(batch.getByText("3 permissions × 1 scope → 2 to send, 1 already active.")).toBeVisible();
  await button(batch, "Review grants").click();
  // This time the 503 is a plain refusal, and it does not stop the run: the first grant is refused
  // and the second goes through. With the one already active, that gives 1 + 1 + 1 = 3.
  await trial.post("faults", { path: "staffCapabilities.grant", kind: "status", status: 503, times: 1 });
  await button(batch, "Apply 2 grants").click();
  await expect(batch.getByText("1 granted, 1 already active, 1 refused (of 3).")).toBeVisible();
  await button(batch, "Done").click();
  await button(page, "Edit permissions").click();
  await tick("Extend a member free trial — All branches").click();
  await button(page, "Review changes").click();
  await button(review, "Apply 1 change").click();
  await button(result, "Back to the roster").click();
  await expect(page).toHaveURL(/\/more\/team\?/);
  await expect(button(page, "Open Divya Menon")).toBeVisible();
});

test("a double tap sends nothing unseen, and leads nowhere else once its sheet has closed", async ({ page, trial }) => {
  // Here the button that sends stands exactly where the one before it was.
  await page.setViewportSize({ width: 412, height: 560 });
  await openTeam(page, trial);
  await button(page, "Add a branch").click();
  await page.getByLabel("New branch name").fill("Beach Road");
  await doubleTap(page, button(page, "Save branch name"));
  await expect(page.getByText("Beach Road", { exact: true })).toBeVisible();
  // The second tap falls where the sheet used to be. Had it reached a link beneath, the address
  // would have changed.
  await expect(page).toHaveURL(/\/more\/team/);

  await openPermissions(page, "Divya Menon");
  await button(page, "Edit permissions").click();
  await page.getByRole("checkbox", { name: "Can send announcements" }).click();
  await doubleTap(page, button(page, "Review changes"));
  const review = sheet(page, "Review changes");
  // The second tap must not press the button that now stands under the finger, so the review has
  // to be still open with its change unapplied.
  await expect(button(review, "Apply 1 change")).toBeInViewport();
  await button(review, "Close").click();

  await button(page, "Grant several permissions at once").click();
  const batch = sheet(page, "Grant several permissions");
  // `check` leaves a box that is already ticked alone, where a click would clear it. Ticking all
  // of them makes the review long enough to scroll, which the check of its top needs.
  for (const choice of await batch.getByRole("checkbox").all()) await choice.check();
  await doubleTap(page, button(batch, "Review grants"));
  await expect(batch.getByRole("button", { name: /^Apply \d+ grants$/ })).toBeInViewport();
  // A long review begins at its top, wherever the form before it was left.
  await expect(batch.getByText(/^\d+ grants to apply$/)).toBeInViewport({ ratio: 1 });
  // Neither double tap may have sent anything, since both ended on a review that nobody confirmed.
  expect([await sentCalls(trial, "announcements.setPermission"), await sentCalls(trial, "staffCapabilities.grant")]).toEqual([[], []]);
});

test("a move that got no answer is sent again as it was, and happens once", async ({ page, trial }) => {
  await openTeam(page, trial);
  await openPerson(page, "Kavya Pillai");
  await button(page, "Move home branch").click();
  const form = sheet(page, "Move home branch");
  await expect(form.getByText("Grants that move: 1 attendance · 0 finance.")).toBeVisible();
  await form.getByLabel("Reason").fill("Closer to home");
  await trial.post("faults", { path: "teamStaff.moveBranch", kind: "no-answer", times: 1 });
  await button(form, "Move to this branch").click();
  await expect(form.getByRole("alert")).toHaveText("May have been saved — check before retrying. Retry sends the same request.");
  // Changing the reason between the attempts must make no difference. The first request may have
  // been carried out, so the retry repeats it with the same key, by which a repeat can be
  // recognised.
  await form.getByLabel("Reason").fill("Another reason");
  // The retry is carried out but its answer is lost, and the page still has to arrive at the
  // success message.
  await trial.post("faults", { path: "teamStaff.moveBranch", kind: "lost-answer", times: 1 });
  await button(form, "Move to this branch").click();
  await expect(page.getByText("Kavya Pillai now has Marine Drive as their home branch.")).toBeVisible();
  const [first, second] = await sentCalls(trial, "teamStaff.moveBranch");
  expect(second?.requestKey).toBe(first?.requestKey);
  // The one attendance grant announced in the form has moved along to the new branch.
  await expect(panel(page, "Grants")).toContainText("Marine Drive · granted");
});

test("nobody leaves with an open drawer", async ({ page, trial }) => {
  await openTeam(page, trial);
  await openPerson(page, "Divya Menon");
  await button(page, "End assignment").click();
  const form = sheet(page, "End assignment for Divya Menon");
  await button(form, "Continue").click();
  await form.getByLabel("Type Divya Menon to confirm").fill("Divya Menon");
  await button(form, "Yes, end assignment for Divya Menon").click();
  // The refusal comes only after the confirmation has been typed and sent, and it shows inside the
  // form, which stays open.
  await expect(form.getByRole("alert")).toContainText("This person holds an open cash session.");
});

test("admins invite reception, and the rest is the owner's", async ({ page, trial }) => {
  await signIn(page, trial, "admin@tovrek.test");
  await page.goto("/staff/live/more/team");
  await button(page, "Invite staff by email").click();
  const form = sheet(page, "Invite staff");
  // One choice of role is offered to an admin, and the invitation below shows that it is
  // Reception.
  await expect(form.getByRole("radio")).toHaveCount(1);
  // No dot follows the `@`, so the form turns the address down; adding `.com` is enough to have it
  // accepted.
  await form.getByLabel("Invitee email").fill("asha@example");
  await button(form, "Send invitation").click();
  await expect(form.getByRole("alert")).toHaveText("Enter a valid email address.");
  await form.getByLabel("Invitee email").fill("asha@example.com");
  await button(form, "Send invitation").click();
  await expect(form.getByText("Invited asha@example.com as Reception. The link is single-use.")).toBeVisible();

  // The id is taken from the trial's records because an admin is given no list to pick a person
  // from. Opening the addresses directly shows that both the person's page and the permissions
  // page refuse, not merely that links to them are hidden.
  const [assignment] = await trial.get<{ id: string }[]>("records?kind=staffAssignments");
  for (const path of ["", "/permissions"]) {
    await page.goto(`/staff/live/more/team/staff/${assignment?.id}${path}`);
    await expect(page.getByText(/^Team management is not shared with your staff account\./)).toBeVisible();
  }
  // The list is not even asked for, so an admin's browser does not receive it behind the refusal.
  expect(await sentCalls(trial, "teamStaff.list")).toEqual([]);
});
