import { expect, test } from "../journey";
import { signIn } from "../sign-in";
import { choose, confirmed, drawer, fill, openCash, openDrawer, press, recordMovement } from "./cash-drawer";

const BRANCH = "Fort Kochi";

test("a drawer's day: an expense without an answer, a handover on the second try, cash for the bank, and the closing count", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await openCash(page);
  await page.getByRole("radio", { name: "Open session", exact: true }).click();
  await choose(page, "Branch", BRANCH);
  await page.getByRole("radio", { name: "Counted opening" }).click();
  await fill(page, { "Counted opening (₹)": "2,000" });
  await press(page, "Open session");
  await expect(page.getByRole("heading", { name: "Open a cash session" })).toBeHidden();

  await openDrawer(page, BRANCH, "₹2,000.00", "Movements");
  await trial.post("faults", { path: "cashSessions.movementRecord", kind: "lost-answer", times: 1 });
  await recordMovement(page, "Expense", { "Amount (₹)": "350", Description: "Lamp", "Payee (counterparty, required for an expense)": "Bright" });
  await expect(page.getByRole("heading", { name: "Movement — not confirmed as saved" })).toBeVisible();
  await press(page, "Retry the same request");
  await confirmed(page);
  const movements = await trial.get<{ description: string }[]>("records?kind=cashMovements");
  expect(movements.filter(({ description }) => description === "Lamp")).toHaveLength(1);

  const handOver = async (amounts: [incoming: string, outgoing: string]) => {
    await openDrawer(page, BRANCH, "₹1,650.00", "Handover");
    await press(page, "Start staff handover");
    await choose(page, "Incoming staff member", /\(admin\)$/);
    await press(page, "Start handover");
    await confirmed(page);
    for (const amount of amounts) {
      await openDrawer(page, BRANCH, "count in progress", "Handover");
      await fill(page, { "Your counted amount (₹)": amount });
      await press(page, "Acknowledge handover");
      await confirmed(page);
    }
    await openDrawer(page, BRANCH, "₹1,650.00", "Handover");
  };
  await handOver(["1650", "1600"]);
  await expect(page.getByText(/disagreeing counts/)).toBeVisible();
  await expect(page.getByRole("button", { name: "Finalize handover" })).toBeHidden();
  await fill(page, { "Cancellation reason": "Count again" });
  await press(page, "Cancel handover");
  await confirmed(page);
  await handOver(["1650", "1650"]);
  await press(page, "Finalize handover");
  await confirmed(page);

  await openDrawer(page, BRANCH, "₹1,650.00", "Movements");
  await recordMovement(page, "Deposit removal", { "Amount (₹)": "1000", Description: "For the bank" });
  await confirmed(page);
  await openDrawer(page, BRANCH, "₹650.00", "Deposits");
  await fill(page, {
    "Verified (credited) amount (₹, at most ₹1,000.00 outstanding)": "600",
    "Bank account reference": "Main",
    "Bank transaction reference": "TX1",
    "Independent evidence citation (not the reason)": "Statement",
  });
  await press(page, "Verify bank credit");
  await confirmed(page);
  await openDrawer(page, BRANCH, "₹650.00", "Deposits");
  await expect(page.getByText("Partially verified")).toBeVisible();
  await fill(page, { "Discrepancy amount (₹)": "400", "Discrepancy reason": "A bundle is missing" });
  await press(page, "Record discrepancy");
  await confirmed(page);

  await openDrawer(page, BRANCH, "₹650.00", "Deposits");
  await choose(page, "Discrepancy to reclassify", "₹400.00 · A bundle is missing");
  await page.getByRole("radio", { name: "Physical return" }).click();
  await fill(page, { "Reclassification reason": "It lay in the bag" });
  await press(page, "Request reclassification");
  await confirmed(page);
  await openDrawer(page, BRANCH, "₹650.00", "Deposits");
  await press(page, "Approve");
  await confirmed(page);

  await openDrawer(page, BRANCH, "₹1,050.00", "Counts");
  await press(page, "Closing count");
  await confirmed(page);
  await openDrawer(page, BRANCH, "₹1,050.00", "Counts");
  await fill(page, { "Counted amount for the closing count (₹)": "1,050" });
  await press(page, "Complete count");
  await confirmed(page);
  await expect(drawer(page, "Marine Drive")).toBeVisible();
  await expect(drawer(page, BRANCH)).toBeHidden();
  await page.getByRole("radio", { name: "All sessions" }).click();
  await expect(drawer(page, BRANCH, "₹1,050.00. Closed").first()).toBeVisible();
});
