/*
 * Checks what staff are told when they reach out to a member: by invitation, by WhatsApp message,
 * through the consent to promotions and through a referral. Screens are driven first and the
 * stored records are read afterwards, so a message on the screen is held against what was really
 * kept. Lost answers are set before the press they belong to. Calls made beside the screen share
 * its session and run as whoever is signed in at that moment.
 */
import { expect, test } from "../journey";
import { enlargeText } from "../page-checks";
import { signIn } from "../sign-in";
import { openNewMember } from "./open-member";

type Invitation = { id: string; email: string };
type Consent = { id: string; optedOutAt: string | null };

test("a member is invited and invited anew, and the screen never says more than is known", async ({ page, trial }) => {
  const { memberId, call, open } = await openNewMember(page, trial, { staff: "reception@tovrek.test" });
  const button = page.getByRole("button", { name: "Send or resend invitation" });
  await expect(page.getByText("Add an email address to send an invitation.")).toBeVisible();
  await expect(button).toBeDisabled();
  // Gives the address by a call, past the screen, so the record is opened again below to show it.
  await call("members.update", { memberId, email: "rani@example.test" });
  await open();
  const send = async () => {
    await button.click();
    await expect(page.getByRole("alertdialog")).toContainText("An invitation link will be sent to rani@example.test.");
    await page.getByRole("button", { name: "Send invitation", exact: true }).click();
  };
  // The invitation may have gone out although no answer came, so the first message must claim
  // neither success nor failure.
  await trial.post("faults", { path: "members.sendInvitation", kind: "lost-answer", times: 1 });
  await send();
  await expect(page.getByRole("alert").filter({ hasText: "Invitation delivery could not be confirmed." })).toBeVisible();
  await send();
  await expect(page.getByRole("alert").filter({ hasText: "Invitation sent." })).toBeVisible();
  // The invitation is stored under the member's own id. Matching against an array also checks its
  // length, so two sends must leave one record.
  expect((await trial.get<Invitation[]>("records?kind=memberInvitations")).filter(({ id }) => id === memberId)).toMatchObject([{ email: "rani@example.test" }]);

  // Corrected on another phone. The record is read anew also while the gym's copy can't be.
  await call("members.update", { memberId, email: "rani.paul@example.test" });
  // Enough repeats to fail the pull for the rest of the test. The new address can then only come
  // from reading the record by another call.
  await trial.post("faults", { path: "staffSync.pull", kind: "status", status: 503, times: 1000 });
  await page.getByRole("button", { name: "Sync now" }).click();
  await expect(page.getByRole("link", { name: "Email rani.paul@example.test" })).toBeVisible();
  // The confirmation spoke of the former address, so it must not stay beside the corrected one.
  await expect(page.getByText("Invitation sent.")).toBeHidden();
});

test("a message that is typed stays above the keyboard, and the record behind stays where it was", async ({ page, trial }) => {
  await openNewMember(page, trial, { phone: "+919876543210" });
  await page.getByRole("button", { name: "WhatsApp", exact: true }).click();
  const message = page.getByRole("dialog", { name: "Message on WhatsApp" }).getByLabel("Message", { exact: true });
  await expect(message).toBeVisible();
  // Takes the height of the member's name in the record behind the sheet, measured anew at each
  // call, to show whether that record has scrolled.
  const place = async () => (await page.getByText("Rani Paul", { exact: true }).boundingBox())?.y;
  const before = await place();
  await message.click();
  // As the keyboard leaves it.
  await page.setViewportSize({ width: 360, height: 380 });
  await expect(message).toBeInViewport({ ratio: 1 });
  await expect(page.getByRole("button", { name: "Open WhatsApp" })).toBeInViewport({ ratio: 1 });
  expect(await place()).toBe(before);

  // The same in large text on a small phone.
  await enlargeText(page);
  // The viewport is made smaller only after the text is enlarged, so both apply together when the
  // button is looked for.
  await page.setViewportSize({ width: 320, height: 315 });
  await expect(page.getByRole("button", { name: "Open WhatsApp" })).toBeInViewport({ ratio: 1 });
});

test("reception records that a member wants no offers, and only an owner or admin the contrary", async ({ page, trial }) => {
  const { memberId, call, open } = await openNewMember(page, trial, { staff: "reception@tovrek.test", phone: "+919876543210" });
  await page.getByRole("checkbox", { name: "Receives promotional messages" }).click();
  await page.getByRole("button", { name: "Record opt-out", exact: true }).click();
  await expect(page.getByText("Recorded: this member opted out of promotional WhatsApp messages.")).toBeVisible();
  // The label turns with the state, so the box is found under another name after the change. It is
  // disabled here because reception may not take the opt-out back.
  await expect(page.getByRole("checkbox", { name: "Opted out of promotional messages" })).toBeDisabled();
  // Reads the records again at each call, as the same consent is checked before and after the
  // admin's change. It is stored under the member's id.
  const consent = async () => (await trial.get<Consent[]>("records?kind=messageConsents")).find(({ id }) => id === memberId);
  expect((await consent())?.optedOutAt).not.toBeNull();

  // Replaces reception's session in the same page. The clearConsent call further down therefore
  // runs as the admin as well.
  await signIn(page, trial, "admin@tovrek.test");
  await open();
  await trial.post("faults", { path: "whatsappReminders.setConsent", kind: "lost-answer", times: 1 });
  await page.getByRole("checkbox", { name: "Opted out of promotional messages" }).click();
  // The answer was lost, yet the box must settle on the new state without an error, and the stored
  // record below must agree with it.
  await expect(page.getByRole("checkbox", { name: "Receives promotional messages" })).toBeEnabled();
  await expect(page.getByText("Could not save the WhatsApp consent.")).toBeHidden();
  expect((await consent())?.optedOutAt).toBeNull();

  const recorded = page.getByText("Recorded: this member agrees to promotional WhatsApp messages again.");
  await expect(recorded).toBeVisible();
  // Takes the consent away behind the page's back. After the sync the sentence about the earlier
  // agreement would no longer be true, so it must go.
  await call("whatsappReminders.clearConsent", { memberId });
  await page.getByRole("button", { name: "Sync now" }).click();
  await expect(page.getByRole("checkbox", { name: "Opted out of promotional messages" })).toBeVisible();
  await expect(recorded).toBeHidden();
});

test("who brought a member stands in the record, also when the answer was lost", async ({ page, trial }) => {
  const { call } = await openNewMember(page, trial);
  // The referrer has to exist before the search, which is given only the beginning of the name.
  await call("members.create", { displayName: "Usha Referrer", requestKey: "journey-referrer" });
  await page.getByRole("button", { name: "Change referral" }).click();
  await page.getByLabel("Search members to set as the referrer").fill("Usha Ref");
  // Set after the search, right before the choice that saves. The sheet must close and the
  // referrer appear although the answer never came.
  await trial.post("faults", { path: "members.setReferral", kind: "lost-answer", times: 1 });
  await page.getByRole("button", { name: "Set Usha Referrer as the referrer" }).click();
  await expect(page.getByRole("dialog", { name: "Change referral" })).toBeHidden();
  await expect(page.getByText(/^Usha Referrer · /)).toBeVisible();
});
