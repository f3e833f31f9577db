/*
 * Follows one colleague from invitation to departure on two screens at once: `page` belongs to
 * whoever runs the team, `phone` to the colleague. What is changed on the first has to show on the
 * second after a reload or a sync. The check-out right is the thread: missing at first, then
 * granted at one branch, carried along to another, revoked, and finally refused offline. The steps
 * depend on one another and cannot be reordered.
 */
import type { Page } from "@playwright/test";
import { button, panel, sheet } from "../controls";
import { anActiveMember, openSyncedDesk, pressCheckIn, waitForSync } from "../front-desk/desk";
import { gymFiles } from "../gym-files";
import { expect, test } from "../journey";
import { openPermissions, openPerson, openTeam } from "./team-page";

const KIRAN = "kiran@example.com";

async function move(page: Page, branch: string): Promise<void> {
  await openPerson(page, KIRAN);
  await button(page, "Move home branch").click();
  const form = sheet(page, "Move home branch");
  await form.getByRole("radio", { name: branch }).click();
  await form.getByLabel("Reason").fill("Covering the desk");
  // The success message and the closed form are both awaited, so the next step does not meet a
  // sheet still lying over the page.
  await button(form, "Move to this branch").click();
  await expect(page.getByText(`${KIRAN} now has ${branch} as their home branch.`)).toBeVisible();
  await expect(form).toBeHidden();
}

async function checkInAt(phone: Page, branch: string): Promise<void> {
  await pressCheckIn(phone);
  await phone.getByRole("radio", { name: branch }).click();
  await button(phone, "Record live check-in").click();
  await expect(phone.getByText("Live check-in recorded", { exact: true })).toBeVisible();
  await button(phone, "Back to member details").click();
  // The callers look for the check-out button on the member's record next, so the check-in screen
  // must really have been left.
  await expect(phone).not.toHaveURL(/check-in/);
}

test("a colleague is invited, gets rights, moves with them, loses one and leaves, and their phone follows", async ({ page, trial, browser }) => {
  // Triples the time limit, as two browsers and many server round trips share this one test.
  test.slow();
  await openTeam(page, trial);
  await button(page, "Invite staff by email").click();
  const invitation = sheet(page, "Invite staff");
  await invitation.getByLabel("Invitee email").fill(" Kiran@Example.com");
  await invitation.getByRole("radio", { name: "Reception" }).click();
  await trial.post("faults", { path: "teamStaff.pendingInvitations", kind: "status", status: 503, times: 1000 });
  await button(invitation, "Send invitation").click();
  await expect(invitation.getByText(`Invited ${KIRAN} as Reception. The link is single-use.`)).toBeVisible();
  await button(invitation, "Close").click();
  // Nobody invites them once more because the list can't be read again.
  await expect(page.getByText(/^What was saved is recorded/)).toBeInViewport({ ratio: 1 });
  await trial.post("faults");
  await expect(panel(page, "Pending invitations")).toContainText(KIRAN);
  await trial.post("invitation", { email: KIRAN });
  await move(page, "Marine Drive");

  // A context of its own has separate cookies and storage, so the two people's sessions and gym
  // files do not mix.
  const phone = await (await browser.newContext()).newPage();
  const { gymId } = await openSyncedDesk(phone, trial, KIRAN);
  const member = await anActiveMember(trial);
  const record = `/staff/live/members/${member.id}?businessId=${gymId}`;
  await phone.goto(record);
  await checkInAt(phone, "Marine Drive");
  await expect(phone.getByText("Open now")).toBeVisible();
  // An open visit is shown, but a reception role does not bring the right to check out. That makes
  // the button's appearance after the grant meaningful.
  await expect(button(phone, /^Check out: /)).toHaveCount(0);

  await openPermissions(page, KIRAN);
  await button(page, "Edit permissions").click();
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await page.getByRole("checkbox", { name: "Check members out — Marine Drive" }).click();
  await button(page, "Review changes").click();
  await button(page, "Apply 1 change").click();
  await expect(panel(page, "Result")).toContainText("1 applied.");
  await phone.reload();
  await button(phone, /^Check out: /).click();
  await expect(phone.getByText(/Checked out /).first()).toBeVisible();

  await move(page, "Fort Kochi");
  // The right was granted at Marine Drive and is now listed at Fort Kochi: grants scoped to the
  // home branch move with the person. The check-in below proves it on the phone, where the button
  // is there without a new grant.
  await expect(panel(page, "Grants")).toContainText("Fort Kochi · granted");
  await checkInAt(phone, "Fort Kochi");
  await expect(button(phone, /^Check out: /)).toBeVisible();

  await page.goto("/staff/live/more/team");
  await button(page, "Revoke several permissions").click();
  const revoking = sheet(page, "Revoke permissions");
  await revoking.getByRole("checkbox", { name: `${KIRAN}: Check members out — Fort Kochi` }).click();
  await button(revoking, "Review revokes").click();
  await button(revoking, "Revoke 1").click();
  await expect(revoking.getByText("1 revoked (of 1).")).toBeVisible();

  // The phone must learn of the revocation while it can still reach the server, because its copy
  // is what decides once the connection is cut.
  await button(phone, "Sync now").click();
  await waitForSync(phone);
  // Set on the context, so it outlasts the reload. Only paths under `/api/` are cut off; the
  // application's own files still load.
  await phone.context().route("**/api/**", (request) => request.abort());
  // Offline the phone's copy judges, and only once somebody wants it.
  await phone.reload();
  await button(phone, /^Check out: /).click();
  await expect(phone.getByText(/^Offline check-out needs the check-out permission for this branch\./)).toBeVisible();
  await phone.context().unroute("**/api/**");
  await button(phone, "Sync now").click();
  await waitForSync(phone);

  await openPerson(page, KIRAN);
  await button(page, "End assignment").click();
  const ending = sheet(page, `End assignment for ${KIRAN}`);
  await button(ending, "Continue").click();
  const yes = button(ending, `Yes, end assignment for ${KIRAN}`);
  // One capital letter is enough to keep the button disabled: the confirmation must match exactly,
  // although the invitation form was lenient about case.
  await ending.getByLabel(`Type ${KIRAN} to confirm`).fill("Kiran@example.com");
  await expect(yes).toBeDisabled();
  await ending.getByLabel(`Type ${KIRAN} to confirm`).fill(KIRAN);
  await yes.click();
  await expect(page.getByText(new RegExp(`^Assignment for ${KIRAN} ended at `))).toBeVisible();
  await expect(button(page, "Manage permissions")).toBeHidden();

  await button(phone, "Sync now").click();
  // The sync brings word that the assignment has ended, and that alone must sign the phone out.
  // The stored files are polled for because they may go a moment after the heading appears.
  await expect(phone.getByRole("heading", { name: "Staff sign-in" })).toBeVisible();
  await expect.poll(() => gymFiles(phone)).toHaveLength(0);
});
