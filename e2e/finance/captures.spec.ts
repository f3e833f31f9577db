/*
 * Drives the Razorpay section of the finance page, where a captured online payment is allocated to
 * an unpaid invoice. Each journey first puts its data on the trial server, then signs in and opens
 * the section, so that the list holds the capture when it is first read. The form goes from
 * choices to review to confirmation. The tests disturb that path with a slow answer or a
 * colleague's change, and then check the page and, for the slow answer, also the stored records.
 */
import type { Page } from "@playwright/test";
import { button, choose, doubleTap, fill, press } from "../controls";
import { actAs } from "../gym-calls";
import { expect, test } from "../journey";
import { cutOffTexts, enlargeText, seriousFindings, smallControls } from "../page-checks";
import { sentCalls } from "../sent-calls";
import { signIn } from "../sign-in";
import { type Allocation, aDebtor, recordsOf, type StoredPayment } from "./receivables";

async function openCaptures(page: Page): Promise<void> {
  await page.goto("/staff/live/finance");
  await choose(page, "Finance sections", "Razorpay");
}

/**
 * The amount goes into a pattern, so callers escape its decimal point. The leading ^ and the full
 * stop after it keep 500.50 from matching the row of 1,500.50.
 */
const capture = (page: Page, amount: string) => page.getByRole("button", { name: new RegExp(`^₹${amount}\\.`) });

test("an online payment settles an invoice once, also when the answer takes too long; test money never does", async ({ page, trial }) => {
  const { invoice, member } = await aDebtor(trial);
  // Amounts are in paise: 150_050 is ₹1,500.50 and 77_700 is ₹777.00, the figures by which the
  // rows are found below.
  await trial.post("capture", { amountMinor: 150_050, testMode: false });
  await trial.post("capture", { amountMinor: 77_700, testMode: true });
  // Staff other than the owner may do it with both rights over payments.
  await signIn(page, trial, "admin@tovrek.test");
  await openCaptures(page);
  await expect(page.getByText(/Test-mode payment, cannot settle invoices$/).first()).toBeVisible();
  await expect(page.getByText(/Already allocated$/).first()).toBeVisible();
  await expect(capture(page, "777\\.00")).toHaveCount(0);
  await capture(page, "1,500\\.50").click();
  await choose(page, "Invoice", new RegExp(`^${invoice.invoiceReference} · `));
  await expect(page.getByLabel("Amount to allocate (₹)")).toHaveValue("1500.5");
  // One paisa above the capture, the smallest excess there is, must already be stopped before the
  // review.
  await fill(page, { "Amount to allocate (₹)": "1500.51" });
  await press(page, "Review allocation");
  await expect(page.getByRole("alert")).toHaveText("The amount cannot be more than the ₹1,500.50 of this captured payment.");
  await fill(page, { "Amount to allocate (₹)": "1000" });
  // The second tap lands where the first one was, on whatever the review has put there. The empty
  // list of sent calls further down proves that it did not confirm the allocation.
  await doubleTap(page, button(page, "Review allocation"));
  await expect(page.getByText("₹500.50", { exact: true })).toBeVisible();
  await expect(button(page, "Confirm allocation")).toBeEnabled();
  // A screen reader hears what the form has given way to.
  await expect(page.getByText(/^Review: .* Invoice: /)).toBeAttached();
  expect(await sentCalls(trial, "razorpayPayments.captures.allocate")).toEqual([]);
  // The answer is held back for 32 seconds, once, so the retry gets through undelayed. The wait
  // for the retry button therefore needs far more than the usual time limit.
  await trial.post("faults", { path: "razorpayPayments.captures.allocate", kind: "delay", ms: 32_000, times: 1 });
  await press(page, "Confirm allocation");
  await expect(page.getByText("Sending. Wait for the server to answer.")).toBeVisible();
  const retry = page.getByRole("button", { name: "Retry the same request" });
  await expect(retry).toBeVisible({ timeout: 60_000 });
  await retry.click();
  // The open sheet hides the list from it.
  await expect(page.getByRole("dialog")).toHaveCount(0);
  await expect(capture(page, "1,500\\.50")).toHaveCount(0);
  // The request went out twice, so a second payment or allocation would show here. The allocation
  // is the reviewed ₹1,000, not the whole capture: 150_050 − 100_000 leaves the ₹500.50 that the
  // review showed.
  const payments = (await recordsOf<StoredPayment>(trial, "payments")).filter(({ memberId, amountMinor }) => memberId === member.id && amountMinor === 150_050);
  expect(payments).toHaveLength(1);
  const settled = (await recordsOf<Allocation>(trial, "paymentAllocations")).filter(({ invoiceId }) => invoiceId === invoice.id);
  expect(settled).toMatchObject([{ paymentId: payments[0]?.id, amountMinor: 100_000 }]);
});

test("an allocation that comes too late leads back to the choices, with the reason", async ({ page, trial }) => {
  const { invoice } = await aDebtor(trial);
  await trial.post("capture", { amountMinor: 50_050, testMode: false });
  await signIn(page, trial, "owner@tovrek.test");
  await openCaptures(page);
  await capture(page, "500\\.50").click();
  await choose(page, "Invoice", new RegExp(`^${invoice.invoiceReference} · `));
  await press(page, "Review allocation");
  // The invoice is voided between review and confirmation, so the form confirms a choice that was
  // valid when it was made.
  const colleague = await actAs(page.request, trial, "owner@tovrek.test");
  await colleague("membershipInvoices.void", { invoiceId: invoice.id, reason: "Wrong plan", requestKey: "colleague" });
  await press(page, "Confirm allocation");
  await expect(page.getByRole("alert")).toContainText("This invoice has been voided.");
  // The amount survives the refusal, but the voided invoice is no longer offered, so another one
  // has to be chosen before the review can be repeated.
  await expect(page.getByLabel("Amount to allocate (₹)")).toHaveValue("500.5");
  await expect(page.getByRole("radio", { name: new RegExp(`^${invoice.invoiceReference}`) })).toHaveCount(0);
  await page.getByRole("radiogroup", { name: "Invoice", exact: true }).getByRole("radio").first().click();
  await press(page, "Review allocation");
  await press(page, "Confirm allocation");
  await expect(capture(page, "500\\.50")).toHaveCount(0);
});

test("the section and its form hold with large text", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await openCaptures(page);
  // Waiting for a row keeps the checks from passing on a list that has not loaded.
  await expect(capture(page, "1,800\\.00")).toBeVisible();
  expect([await seriousFindings(page), await smallControls(page)]).toEqual([[], []]);
  await page.setViewportSize({ width: 320, height: 640 });
  await enlargeText(page);
  // The layout may still be moving after the text has grown, so the check is repeated until
  // nothing is cut off.
  await expect.poll(() => cutOffTexts(page)).toEqual([]);
  await capture(page, "1,800\\.00").click();
  await expect(page.getByLabel("Amount to allocate (₹)")).toBeVisible();
  await expect.poll(() => cutOffTexts(page)).toEqual([]);
  expect(await seriousFindings(page)).toEqual([]);
});
