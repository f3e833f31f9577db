/*
 * Edits membership plans through the staff screen and checks the revisions that the server keeps
 * of them. A price change or a switch of the offer adds a revision, so the list of revisions shows
 * whether a lost answer, a retry or a double tap saved something twice. Dialogs go through a
 * review step before the save, and a second session changes a price behind an open dialog. The
 * last test looks at the same screen through an account that may only read.
 */
import { doubleTap, panel } from "../controls";
import { actAs } from "../gym-calls";
import { expect, type Trial, test } from "../journey";
import { signIn } from "../sign-in";

const PLANS = "/staff/live/more/plans";
const UNCLEAR = "May have been saved — check before retrying. Retry sends the same request.";

/**
 * Hits the next save only: it reaches the server, but the page doesn't hear of it.
 */
const loseAnswer = (trial: Trial) => trial.post("faults", { path: "membershipPlans.save", kind: "lost-answer", times: 1 });

/**
 * Turns the revisions of one label into short texts in the order the server gives them. Prices are
 * in the minor unit, so ₹900.00 reads "90000 offered". A renamed plan's revisions are found under
 * the label each of them carries.
 */
const revisions = async (trial: Trial, label: string) =>
  (await trial.get<{ label: string; priceMinor: number; offered: boolean }[]>("records?kind=planRevisions"))
    .filter((revision) => revision.label === label)
    .map(({ priceMinor, offered }) => `${priceMinor} ${offered ? "offered" : "not offered"}`);

test("a plan is added, priced anew and taken back, and lost answers make no second revision", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await page.goto(PLANS);
  await page.getByRole("button", { name: "Add a named plan" }).click();
  const added = page.getByRole("dialog", { name: "New named plan" });
  await added.getByRole("textbox", { name: "Plan name" }).fill("Mornings");
  await added.getByRole("textbox", { name: "Price (INR)" }).fill("900");
  await added.getByRole("button", { name: "Review change" }).click();
  await expect(added.getByText("Price: Not set → ₹900.00", { exact: true })).toBeVisible();
  // This longer text only has to be in the document; it need not be visible.
  await expect(added.getByText(/^Review before saving\. .*Price: Not set → ₹900\.00/)).toBeAttached();
  await loseAnswer(trial);
  await added.getByRole("button", { name: "Save price revision" }).click();
  await expect(page.getByText("Mornings added.")).toBeVisible();
  await expect(added).toBeHidden();
  // The answer was lost, yet the page reports success and the server holds a single revision.
  expect(await revisions(trial, "Mornings")).toEqual(["90000 offered"]);

  await panel(page, "Mornings").getByRole("button", { name: "Edit price" }).click();
  const edited = page.getByRole("dialog", { name: "Edit Mornings" });
  await edited.getByRole("textbox", { name: "Price (INR)" }).fill("950.50");
  await edited.getByRole("textbox", { name: "Reason for this change" }).fill("Longer hours");
  await edited.getByRole("button", { name: "Review change" }).click();
  // Here the request itself gets no answer, so the dialog can't tell whether the price was saved.
  await trial.post("faults", { path: "membershipPlans.save", kind: "no-answer", times: 1 });
  await edited.getByRole("button", { name: "Save price revision" }).click();
  await expect(edited.getByText(UNCLEAR)).toBeVisible();
  // Closing must not forget the open request: the dialog, opened again for the same plan, offers
  // to retry it instead of starting a new edit.
  await edited.getByRole("button", { name: "Close" }).click();
  await panel(page, "Mornings").getByRole("button", { name: "Edit price" }).click();
  await edited.getByRole("button", { name: "Retry saving" }).click();
  await expect(page.getByText("Mornings saved.")).toBeVisible();
  await expect(edited).toBeHidden();

  await loseAnswer(trial);
  await panel(page, "Mornings").getByRole("button", { name: "Stop offering" }).click();
  await expect(page.getByText("Mornings is now not offered.")).toBeAttached();
  await expect(panel(page, "Mornings").getByRole("button", { name: "Offer this plan" })).toBeVisible();
  // Three changes, three revisions: added at 900.00, priced at 950.50, then withdrawn at the same
  // price. A retry that was saved anew would add a fourth.
  expect(await revisions(trial, "Mornings")).toEqual(["90000 offered", "95050 offered", "95050 not offered"]);

  await panel(page, "Mornings").getByRole("button", { name: "Price history" }).click();
  await expect(panel(page, "Mornings").getByText("₹950.50 · not offered")).toBeVisible();
  await expect(panel(page, "Mornings").getByText(/ · Longer hours$/)).toBeVisible();

  // The second half of a double tap does not switch back.
  await doubleTap(page, panel(page, "Mornings").getByRole("button", { name: "Offer this plan" }));
  await expect(panel(page, "Mornings").getByRole("button", { name: "Stop offering" })).toBeEnabled();
  // Skips the three revisions checked above and expects exactly one more.
  expect((await revisions(trial, "Mornings")).slice(3)).toEqual(["95050 offered"]);
});

test("a plan of another currency is not offered at its old figure, and coverage can be switched off", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await page.goto(PLANS);
  // Kept for comparison: the refused press must leave the revisions as they were.
  const before = await revisions(trial, "Visitor monthly");
  await expect(panel(page, "Visitor monthly")).toContainText("Priced in USD · re-price in INR");
  await panel(page, "Visitor monthly").getByRole("button", { name: "Offer this plan" }).click();
  await expect(page.getByText("This plan is priced in USD. Set its price in INR first.")).toBeInViewport();
  expect(await revisions(trial, "Visitor monthly")).toEqual(before);

  // Switching coverage off concerns new choices; the plan edited next must keep its two branches
  // although it is saved again.
  await page.getByRole("checkbox", { name: "Offer plans with branch coverage" }).click();
  await expect(page.getByText("Branch-scoped plans disabled. Existing plans keep their coverage.")).toBeVisible();
  await panel(page, "Two branches monthly").getByRole("button", { name: "Edit price" }).click();
  const edited = page.getByRole("dialog", { name: "Edit Two branches monthly" });
  await expect(edited.getByText("This plan covers every branch.")).toBeVisible();
  await edited.getByRole("textbox", { name: "Price (INR)" }).fill("2200");
  await edited.getByRole("button", { name: "Review change" }).click();
  await edited.getByRole("button", { name: "Save price revision" }).click();
  await expect(panel(page, "Two branches monthly")).toContainText("₹2,200.00");
  // The two branches may come in either order, so both are accepted.
  await expect(panel(page, "Two branches monthly")).toContainText(/Selected: (Marine Drive, Fort Kochi|Fort Kochi, Marine Drive)/);
});

test("an editor that was open while a price changed elsewhere does not bring the old one back", async ({ page, trial, playwright }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await page.goto(PLANS);
  await panel(page, "Monthly").getByRole("button", { name: "Edit price" }).click();
  const edited = page.getByRole("dialog", { name: "Edit Monthly" });
  // Only the name is changed, while the form still holds the price from when it was opened. Saved
  // as it stands, it would put that price back.
  await edited.getByRole("textbox", { name: "Plan name" }).fill("Every month");
  await edited.getByRole("button", { name: "Review change" }).click();

  // A second session of the same owner, with cookies of its own, plays the change made elsewhere.
  const other = await actAs(await playwright.request.newContext(), trial, "owner@tovrek.test");
  const { plans } = await other("membershipPlans.list");
  const { planId, label, scope } = plans.find((plan: { label: string }) => plan.label === "Monthly");
  // Label and scope are passed on as read, so that the price is what changes: 210,000 minor units
  // are ₹2,100.00.
  await other("membershipPlans.save", { planId, label, scope, offered: true, priceMinor: 210_000, requestKey: crypto.randomUUID() });
  await edited.getByRole("button", { name: "Save price revision" }).click();
  await expect(edited.getByText(/^The plans have changed since this was opened, so nothing was sent\./)).toBeVisible();
  // The outdated form has to be closed; opened again, it starts from the plan as it is now.
  await edited.getByRole("button", { name: "Close" }).click();
  await expect(edited).toBeHidden();

  await expect(panel(page, "Monthly")).toContainText("₹2,100.00");
  await panel(page, "Monthly").getByRole("button", { name: "Edit price" }).click();
  await edited.getByRole("textbox", { name: "Plan name" }).fill("Every month");
  await edited.getByRole("button", { name: "Review change" }).click();
  await edited.getByRole("button", { name: "Save price revision" }).click();
  // The plan is found under its new name and with the other session's price, so the rename carried
  // the newer figure along.
  await expect(panel(page, "Every month")).toContainText("₹2,100.00");
});

test("reception reads plans and their earlier prices, without the reasons, and changes nothing", async ({ page, trial }) => {
  await signIn(page, trial, "reception@tovrek.test");
  await page.goto(PLANS);
  await panel(page, "Monthly").getByRole("button", { name: "Price history" }).click();
  // Waits for an earlier price first, because the missing reasons mean something only once the
  // history is shown.
  await expect(panel(page, "Monthly").getByText("₹1,600.00")).toBeVisible();
  await expect(page.getByText(/New equipment/)).toHaveCount(0);
  // Covers the buttons that add, price or switch a plan, for the whole page and not just one
  // panel.
  await expect(page.getByRole("button", { name: /^(Add a named plan|Edit price|Set a price|Stop offering|Offer this plan)/ })).toHaveCount(0);
});
