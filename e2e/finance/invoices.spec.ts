/*
 * Voids, replaces and issues invoices in the Finance tab, and loads its list with far more rows
 * than the sample has. Tests take a member with an open invoice, sign in as the owner and work
 * through the screen, while faults or a colleague's API call bring about unclear and refused
 * answers. What was stored or sent is then compared with what the screen says, so that a repeated
 * or unwanted write shows up.
 */
import type { Page } from "@playwright/test";
import { button, choose, doubleTap, fill, press } from "../controls";
import { actAs } from "../gym-calls";
import { expect, test } from "../journey";
import { cutOffTexts, enlargeText, seriousFindings, smallControls } from "../page-checks";
import { sentCalls } from "../sent-calls";
import { signIn } from "../sign-in";
import { aDebtor, recordsOf, type StoredInvoice } from "./receivables";

/**
 * Expects a signed-in page.
 */
async function openInvoices(page: Page): Promise<void> {
  await page.goto("/staff/live/finance");
  await choose(page, "Finance sections", "Invoices");
}

/**
 * The dot after the reference ends the match, so that INV-1 does not find the row of INV-12 as
 * well.
 */
const invoiceRow = (page: Page, reference: string) => page.getByRole("button", { name: new RegExp(`^${reference}\\.`) });

test("an unclear void is sent again once, and the owner has a successor issued in the invoice's place", async ({ page, trial }) => {
  const { invoice } = await aDebtor(trial);
  // Reads the stored invoices anew at each call and counts all those of this member, whatever
  // their state.
  const invoicesOfPeriod = async () => (await recordsOf<StoredInvoice>(trial, "invoices")).filter(({ memberId }) => memberId === invoice.memberId);
  const before = (await invoicesOfPeriod()).length;
  await signIn(page, trial, "owner@tovrek.test");
  await openInvoices(page);
  await invoiceRow(page, invoice.invoiceReference).click();
  // Pressed without a reason on purpose: the form has to stop here and say what is lacking.
  await press(page, "Void invoice");
  await expect(page.getByRole("alert")).toHaveText("Enter the void reason, up to 1000 characters.");
  await fill(page, { "Void reason (required)": "Wrong plan" });
  await page.getByRole("checkbox", { name: "Void and reissue a replacement" }).click();
  await trial.post("faults", { path: "membershipInvoices.replace", kind: "late-status", status: 500, times: 1 });
  await press(page, "Void and replace (owner)");
  await expect(page.getByText("Void and replace — not confirmed as saved", { exact: true })).toBeVisible();
  // The retry must count as the same request. Had the member 1 invoice before, 2 are expected at
  // the end; 3 would mean that a second successor was issued.
  await press(page, "Retry the same request");
  // Waiting for the row to read "Voided" comes first, because the count after it is read once and
  // does not wait.
  await expect(invoiceRow(page, invoice.invoiceReference)).toHaveAttribute("aria-label", /Voided$/);
  expect((await invoicesOfPeriod()).length).toBe(before + 1);

  await choose(page, "Invoices", "Voided");
  await invoiceRow(page, invoice.invoiceReference).click();
  await expect(page.getByText("A replacement was issued from this void.", { exact: true })).toBeVisible();
  await expect(page.getByText("Wrong plan", { exact: true })).toBeVisible();
  // A voided invoice offers no second void.
  await expect(page.getByLabel("Void reason (required)")).toBeHidden();
});

test("a refused void says why, though the invoice has left the list", async ({ page, trial }) => {
  const { invoice } = await aDebtor(trial);
  await signIn(page, trial, "owner@tovrek.test");
  await openInvoices(page);
  // Under this filter the invoice drops out of the list once it is voided, while its sheet is
  // still open.
  await choose(page, "Invoices", "Active");
  await invoiceRow(page, invoice.invoiceReference).click();
  await fill(page, { "Void reason (required)": "Wrong plan" });
  const colleague = await actAs(page.request, trial, "owner@tovrek.test");
  // The colleague's void goes in after the sheet was opened and filled in, so the screen still
  // offers an action that the server will refuse. Its own request key keeps it from passing for a
  // repeat of the same request.
  await colleague("membershipInvoices.void", { invoiceId: invoice.id, reason: "Twice", requestKey: "colleague" });
  await press(page, "Void invoice");
  await expect(page.getByRole("alert")).toContainText("This invoice is voided already or has confirmed payments.");
  // The refusal must not cost the reader what was typed.
  await expect(page.getByLabel("Void reason (required)")).toHaveValue("Wrong plan");
  await page.keyboard.press("Escape");
  await expect(invoiceRow(page, invoice.invoiceReference)).toBeHidden();
});

test("a new period is invoiced after a review, and a refusal leaves a way on", async ({ page, trial }) => {
  const { member } = await aDebtor(trial);
  await signIn(page, trial, "owner@tovrek.test");
  const owner = await actAs(page.request, trial, "owner@tovrek.test");
  // Two years ahead keeps the new period away from the current one. The same year is used in the
  // labels below.
  const year = new Date().getFullYear() + 2;
  await owner("membershipPeriods.create", { memberId: member.id, planKind: "monthly", startDate: `${year}-03-05`, reason: "Paid ahead" });
  await openInvoices(page);
  await page.getByRole("checkbox", { name: "Issue invoice" }).click();
  await fill(page, { "Find the member (name, number or phone)": member.memberNumber });
  await press(page, "Search members");
  await choose(page, "Members found", `${member.displayName} (${member.memberNumber})`);
  await press(page, "Review issue");
  await expect(page.getByRole("alert")).toHaveText("Pick the member period to issue this invoice for.");
  // A monthly period ends on the day before the next would start: from 5 March to 4 April.
  await choose(page, "Membership period", `monthly · 5 Mar ${year} – 4 Apr ${year}`);
  await press(page, "Review issue");
  // Only the first attempt is refused, so the second confirmation can go through.
  await trial.post("faults", { path: "membershipInvoices.issue", kind: "status", status: 403, times: 1 });
  await press(page, "Confirm issue");
  await expect(page.getByRole("alert")).toContainText("You do not have access for this action.");
  // After the refusal member and period are picked again, from the results of the first search.
  await choose(page, "Members found", `${member.displayName} (${member.memberNumber})`);
  await choose(page, "Membership period", `monthly · 5 Mar ${year} – 4 Apr ${year}`);
  // The second tap may land where "Confirm issue" has just appeared, and must not issue anything
  // unread.
  await doubleTap(page, button(page, "Review issue"));
  await expect(page.getByRole("alert")).toBeHidden();
  await expect(button(page, "Confirm issue")).toBeEnabled();
  // It is for whoever was chosen, and not for somebody else who is typed beside it.
  await fill(page, { "Find the member (name, number or phone)": "Somebody else" });
  await expect(button(page, "Confirm issue")).toBeHidden();
  await fill(page, { "Find the member (name, number or phone)": "" });
  // The one call is the refused one. Neither the double tap nor the typing has sent another.
  expect(await sentCalls(trial, "membershipInvoices.issue")).toHaveLength(1);
  // With the search field emptied the reviewed issue is on offer again, without a new review.
  await press(page, "Confirm issue");
  await expect(page.getByRole("button", { name: new RegExp(`${member.displayName} · 5 Mar ${year}`) })).toBeVisible();
});

test("two thousand invoices scroll and are filtered at once, and the sheet holds with large text", async ({ page, trial }) => {
  // The sample gym is younger than that.
  await page.route("**/rpc/membershipInvoices/list*", async (route) => {
    // The real answer is fetched and its invoices repeated in turn: with 7 of them, place 7 takes
    // the first again. Fresh ids keep the copies apart.
    const response = await route.fetch();
    const { json } = await response.json();
    const invoices = Array.from({ length: 2000 }, (_, place) => ({ ...json.invoices[place % json.invoices.length], id: crypto.randomUUID() }));
    await route.fulfill({ response, json: { json: { ...json, invoices } } });
  });
  await signIn(page, trial, "owner@tovrek.test");
  await openInvoices(page);
  const rows = page.getByRole("button", { name: /^INV-/ });
  await expect(rows.first()).toBeVisible();
  // Of 2000 invoices fewer than 60 may be on the page at a time, which holds only if the list
  // draws just the part near the view.
  expect(await rows.count()).toBeLessThan(60);
  await choose(page, "Invoices", "Voided");
  await expect(page.getByRole("button", { name: /Active$/ })).toHaveCount(0);
  await choose(page, "Invoices", "All");
  expect([await seriousFindings(page), await smallControls(page)]).toEqual([[], []]);
  await page.setViewportSize({ width: 320, height: 640 });
  await enlargeText(page);
  // Polled, since the layout may need a moment to settle after the text has grown.
  await expect.poll(() => cutOffTexts(page)).toEqual([]);
  await rows.first().click();
  await expect(page.getByText("Issued", { exact: true })).toBeVisible();
  await expect.poll(() => cutOffTexts(page)).toEqual([]);
  expect(await seriousFindings(page)).toEqual([]);
});
