import type { Page } from "@playwright/test";
import { button, choose, fill, press } from "../controls";
import { actAs, callsOf, grantFinance } from "../gym-calls";
import { holdRequests } from "../hold-requests";
import { expect, type Trial, test } from "../journey";
import { openTab } from "../open-tab";
import { cutOffTexts, enlargeText, seriousFindings, smallControls } from "../page-checks";
import { sentCalls } from "../sent-calls";
import { signIn } from "../sign-in";
import { cashIn, confirmed, drawer, openCash, openDrawer, recordMovement, rupees, sendUnclear } from "./cash-drawer";

const MAIN = "Marine Drive";
const SECOND = "Fort Kochi";

const LOST = { kind: "lost-answer" };
const CUT = { kind: "cut-answer" };
const NEVER_SENT = { kind: "no-answer" };
const FAILED_LATE = { kind: "late-status", status: 500 };

/** Every save of the drawer that carries a key arrived twice, under one key. */
async function expectSentTwice(trial: Trial, saves: number): Promise<void> {
  const keys = (await sentCalls(trial)).filter(({ path, requestKey }) => path.startsWith("cashSessions.") && requestKey).map(({ requestKey }) => requestKey);
  expect([keys.length, new Set(keys).size]).toEqual([2 * saves, saves]);
}

test("a drawer's day without one clear answer: the cash that it should hold is always the sum of what was done", async ({ page, trial }) => {
  const send = async (button: string, procedure: string, fault: object) => {
    await sendUnclear(page, trial, { button, procedure, fault });
    await confirmed(page);
  };
  await signIn(page, trial, "owner@tovrek.test");
  await openCash(page);
  await page.getByRole("checkbox", { name: "Open session" }).click();
  await choose(page, "Branch", SECOND);
  await page.getByRole("radio", { name: "Counted opening" }).click();
  await fill(page, { "Counted opening (₹)": "2,000" });
  await send("Open session", "open", LOST);

  await openDrawer(page, SECOND, "₹2,000.00", "Movements");
  await fill(page, { "Amount (₹)": "350", Description: "Lamp", "Payee (counterparty, required for an expense)": "Bright" });
  await trial.post("faults", { path: "cashSessions.movementRecord", times: 1, ...LOST });
  await press(page, "Record movement");
  // Whoever would start anew sees it first.
  await expect(page.getByText("Expense · Lamp")).toBeVisible();
  await press(page, "Retry the same request");
  await confirmed(page);

  const handOver = async (amounts: [incoming: string, outgoing: string]) => {
    await openDrawer(page, SECOND, "₹1,650.00", "Handover");
    await press(page, "Start staff handover");
    await choose(page, "Incoming staff member", "Arjun Rao (admin)");
    await send("Start handover", "handoverStart", CUT);
    for (const amount of amounts) {
      await openDrawer(page, SECOND, "count in progress", "Handover");
      await fill(page, { "Your counted amount (₹)": amount });
      await send("Acknowledge handover", "handoverAcknowledge", FAILED_LATE);
    }
    await openDrawer(page, SECOND, "₹1,650.00", "Handover");
  };
  await handOver(["1650", "1600"]);
  await expect(page.getByText(/disagreeing counts/)).toBeVisible();
  await expect(page.getByRole("button", { name: "Finalize handover" })).toBeHidden();
  await fill(page, { "Cancellation reason": "Count again" });
  await send("Cancel handover", "handoverCancel", LOST);
  await handOver(["1650", "1650"]);
  await press(page, "Finalize handover");
  await confirmed(page);

  await openDrawer(page, SECOND, "₹1,650.00", "Movements");
  await choose(page, "Kind of movement", "Deposit removal");
  await fill(page, { "Amount (₹)": "1000", Description: "For the bank" });
  await send("Record movement", "movementRecord", NEVER_SENT);
  await openDrawer(page, SECOND, "₹650.00", "Deposits");
  await fill(page, { "Verified (credited) amount (₹, at most ₹1,000.00 outstanding)": "600", ...BANK_CREDIT });
  await send("Verify bank credit", "depositVerify", LOST);
  await openDrawer(page, SECOND, "₹650.00", "Deposits");
  await expect(page.getByText("Partially verified")).toBeVisible();
  await fill(page, { "Discrepancy amount (₹)": "400", "Discrepancy reason": "A bundle is missing" });
  await send("Record discrepancy", "depositDiscrepancy", CUT);

  await openDrawer(page, SECOND, "₹650.00", "Deposits");
  await choose(page, "Discrepancy to reclassify", "₹400.00 · A bundle is missing");
  await page.getByRole("radio", { name: "Physical return" }).click();
  await fill(page, { "Reclassification reason": "It lay in the bag" });
  await send("Request reclassification", "depositDiscrepancyReclassify", LOST);
  await openDrawer(page, SECOND, "₹650.00", "Deposits");
  await press(page, "Approve");
  await confirmed(page);

  await openDrawer(page, SECOND, "₹1,050.00", "Counts");
  await send("Closing count", "countStart", LOST);
  await openDrawer(page, SECOND, "₹1,050.00", "Counts");
  await fill(page, { "Counted amount for the closing count (₹)": "1,050" });
  await press(page, "Complete count");
  await confirmed(page);
  await expect(drawer(page, MAIN)).toBeVisible();
  await expect(drawer(page, SECOND)).toBeHidden();
  await page.getByRole("radio", { name: "All sessions" }).click();
  await expect(drawer(page, SECOND, "₹1,050.00. Closed").first()).toBeVisible();
  await expectSentTwice(trial, 14);
});

const BANK_CREDIT = {
  "Bank account reference": "Main",
  "Bank transaction reference": "TX1",
  "Independent evidence citation (not the reason)": "Statement",
};

test("errors are put right and an absent colleague's drawer is taken over, each once, also when the answer is lost", async ({ page, trial }) => {
  const send = async (button: string, procedure: string) => {
    await sendUnclear(page, trial, { button, procedure, fault: LOST });
    await confirmed(page);
  };
  await signIn(page, trial, "owner@tovrek.test");
  await openCash(page);
  const before = await cashIn(page, MAIN);
  const after = rupees(before + 360);
  await openDrawer(page, MAIN, rupees(before), "Movements");
  await press(page, "Correct as recording error: −₹360.00");
  await fill(page, { "Correction reason": "Paid by card" });
  await send("Record correction", "movementCorrect");

  await openDrawer(page, MAIN, after, "Deposits");
  await fill(page, { "Verified (credited) amount (₹, at most ₹1,500.00 outstanding)": "1500", ...BANK_CREDIT });
  await press(page, "Verify bank credit");
  await confirmed(page);
  await openDrawer(page, MAIN, after, "Deposits");
  await expect(page.getByRole("button", { name: "Verify bank credit" })).toBeHidden();
  await fill(page, { "Correction reason": "Another removal" });
  await send("Correct bank verification", "depositCorrect");

  await openDrawer(page, MAIN, after, "Handover");
  await press(page, "Start staff handover");
  await choose(page, "Outgoing staff member", "Outgoing absent");
  await choose(page, "Incoming staff member", "Arjun Rao (admin)");
  await press(page, "Start handover");
  await confirmed(page);
  await openDrawer(page, MAIN, "count in progress", "Handover");
  await fill(page, { "Your counted amount (₹)": String(before + 360) });
  await press(page, "Acknowledge handover");
  await confirmed(page);
  await openDrawer(page, MAIN, "count in progress", "Handover");
  await fill(page, { "Reason (exceptional takeover or cancellation)": "Ill today" });
  await send("Approve exceptional takeover", "handoverApprove");

  await page.getByRole("checkbox", { name: "Between-session change" }).click();
  await fill(page, { "Amount (INR)": "500", "Source or destination": "Owner", Purpose: "Change for tomorrow" });
  await send("Record between-session change", "changeRecord");
  await expect(page.getByRole("heading", { name: "Between-session change" })).toBeHidden();
  const changes = await trial.get<{ purpose: string; amountMinor: number }[]>("records?kind=cashChanges");
  expect(changes.filter(({ purpose }) => purpose === "Change for tomorrow")).toMatchObject([{ amountMinor: 50_000 }]);
});

async function recordExpense(page: Page): Promise<void> {
  await recordMovement(page, "Expense", { "Amount (₹)": "10", Description: "Tea", "Payee (counterparty, required for an expense)": "Stall" });
}

test("staff at one branch work its drawer only, and read in one sentence why something was refused", async ({ page, trial, request }) => {
  await signIn(page, trial, "reception@tovrek.test");
  await openCash(page);
  await page.getByRole("radio", { name: "All sessions" }).click();
  await expect(drawer(page, MAIN, "Closed").first()).toBeVisible();
  await expect(drawer(page, SECOND)).toHaveCount(0);
  await expect(page.getByRole("checkbox", { name: "Between-session change" })).toBeHidden();

  await page.getByRole("checkbox", { name: "Open session" }).click();
  await choose(page, "Branch", SECOND);
  await press(page, "Open session");
  const denied = page.getByText("You do not have access for this action. Nothing was changed — ask the gym owner to grant it.");
  await expect(denied).toBeVisible();
  // The list was read again meanwhile.
  await expect(page.locator("#root").getByText("Loading cash sessions…")).toBeHidden();
  await expect(denied).toBeVisible();
  await page.keyboard.press("Escape");

  await openDrawer(page, MAIN, "Open$", "Movements");
  await expect(page.getByRole("button", { name: /^Correct as recording error/ })).toHaveCount(1);
  await page.getByLabel("Amount (₹)").press("Enter");
  await expect(page.getByLabel("Description", { exact: true })).toBeFocused();
  const owner = await actAs(request, trial, "owner@tovrek.test");
  const { sessions } = await owner("cashSessions.list");
  const sessionId = sessions.find(({ state }: { state: string }) => state === "open").id;
  const { count } = await owner("cashSessions.countStart", { sessionId, purpose: "baseline", requestKey: crypto.randomUUID() });
  await recordExpense(page);
  await expect(page.getByText(/^The server rejected these values\. .* A count is in progress in this cash session\.$/)).toBeVisible();
  await owner("cashSessions.countAbandon", { countId: count.id, reason: "Later" });
  await press(page, "Record movement");
  await confirmed(page);
  await openDrawer(page, MAIN, "Open$", "Movements");
  await expect(page.getByText("Expense · Tea")).toBeVisible();
  await choose(page, "Parts of the session", "Deposits");
  await expect(page.getByText("Removal ₹1,500.00")).toBeVisible();
  await expect(page.getByRole("button", { name: /Verify|Record discrepancy|Correct bank/ })).toHaveCount(0);
});

test("whoever works the drawer of a new branch only opens its first session", async ({ page, trial, request }) => {
  const owner = await actAs(request, trial, "owner@tovrek.test");
  await owner("branches.create", { name: "Kakkanad" });
  await grantFinance(request, trial, "trainer@tovrek.test", "finance.cash_session.manage", "Kakkanad");
  await signIn(page, trial, "trainer@tovrek.test");
  await openCash(page);
  await expect(page.getByText("No sessions match this filter.")).toBeVisible();
  await page.getByRole("checkbox", { name: "Open session" }).click();
  await choose(page, "Branch", "Kakkanad");
  await press(page, "Open session");
  await openDrawer(page, "Kakkanad", "Unknown. Open$", "Handover");
  await expect(page.getByText("No handovers yet.")).toBeVisible();
});

test("an expense whose answer takes longer than half a minute is held, and a count whose answer was lost is found among the records", async ({
  page,
  trial,
}) => {
  await signIn(page, trial, "owner@tovrek.test");
  await page.clock.install();
  await openCash(page);
  const before = await cashIn(page, MAIN);
  await openDrawer(page, MAIN, "Open$", "Movements");
  await trial.post("faults", { path: "cashSessions.movementRecord", kind: "delay", ms: 3000, times: 1 });
  await recordExpense(page);
  await expect(page.getByText("Sending. Wait for the server to answer.")).toBeVisible();
  await page.clock.fastForward(30_000);
  await expect(page.getByText(/^Not confirmed as saved/)).toBeVisible();
  await page.keyboard.press("Escape");
  await openDrawer(page, MAIN, "", "Movements");
  await press(page, "Retry the same request");
  await confirmed(page);

  await openDrawer(page, MAIN, rupees(before - 10), "Counts");
  await press(page, "Baseline count");
  await confirmed(page);
  await openDrawer(page, MAIN, "count in progress", "Counts");
  await trial.post("faults", { path: "cashSessions.countComplete", kind: "lost-answer", times: 1 });
  await fill(page, { "Counted amount for the baseline count (₹)": "1700" });
  await press(page, "Complete count");
  await expect(page.getByLabel(/^Expected in drawer: ₹1,700\.00/)).toBeVisible();
  await expect(page.getByRole("button", { name: "Baseline count" })).toBeEnabled();
  await expect(page.getByText("The result is unclear — check the records before trying again.")).toBeHidden();
});

test("what a colleague has done to a drawer meanwhile is shown there, and a refusal because of it never looks saved", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await openCash(page);
  const branches = await trial.get<{ id: string; gymId: string; name: string }[]>("records?kind=branches");
  const { id: branchId, gymId } = branches.find(({ name }) => name === SECOND)!;
  const colleague = callsOf(page.request, trial, gymId);
  const key = () => ({ requestKey: crypto.randomUUID() });

  await page.getByRole("checkbox", { name: "Between-session change" }).click();
  const prior = page.getByRole("radio", { name: new RegExp(`^${SECOND} · INR · closed`) });
  await expect(prior).toBeChecked();
  const opening = { kind: "counted", amountMinor: 100_000, source: "Safe" };
  const { session } = await colleague("cashSessions.open", { branchId, currency: "INR", opening, ...key() });
  await fill(page, { "Amount (INR)": "500", "Source or destination": "Owner", Purpose: "Change" });
  await press(page, "Record between-session change");
  await expect(drawer(page, SECOND, "₹1,000.00. Open$")).toBeAttached();
  await expect(page.getByText(/A cash session is open there/)).toBeVisible();
  await expect(prior).toBeChecked();
  await page.keyboard.press("Escape");

  const sessionId = session.id;
  await colleague("cashSessions.movementRecord", { sessionId, kind: "manual_outflow", amountMinor: 10_000, description: "Float", ...key() });
  await openDrawer(page, SECOND, "Open$", "Counts");
  await expect(page.getByLabel(/^Expected in drawer: ₹900\.00/)).toBeVisible();
  const { count } = await colleague("cashSessions.countStart", { sessionId, purpose: "closing", ...key() });
  await colleague("cashSessions.countComplete", { countId: count.id, countedAmountMinor: 90_000 });
  await press(page, "Baseline count");
  await expect(page.getByRole("heading", { name: `${SECOND} · Closed` })).toBeVisible();
  await expect(page.getByText(/This cash session is closed/)).toBeVisible();
});

test("what is typed for a drawer survives what a colleague does there, and never goes to something else than it was typed for", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  const colleague = await actAs(page.request, trial, "owner@tovrek.test");
  const key = () => ({ requestKey: crypto.randomUUID() });
  const { sessions } = await colleague("cashSessions.list");
  const sessionId = sessions.find(({ state }: { state: string }) => state === "open").id;
  const { assignments } = await colleague("cashSessions.staff");
  const [outgoingAssignmentId, incomingAssignmentId] = assignments.map(({ assignmentId }: { assignmentId: string }) => assignmentId);
  const readAgain = () => page.evaluate(() => document.dispatchEvent(new Event("visibilitychange")));
  const detail = () => colleague("cashSessions.detail", { sessionId });
  await openCash(page);

  // A closing count would close the session.
  const { count } = await colleague("cashSessions.countStart", { sessionId, purpose: "baseline", ...key() });
  await openDrawer(page, MAIN, "count in progress", "Counts");
  const counted = page.getByLabel(/^Counted amount/);
  await counted.fill("1700");
  await colleague("cashSessions.countAbandon", { countId: count.id, reason: "Again" });
  await colleague("cashSessions.countStart", { sessionId, purpose: "closing", ...key() });
  await readAgain();
  await expect(page.getByText("Closing count in progress")).toBeVisible();
  await expect(page.getByLabel("Counted amount for the baseline count (₹)")).toHaveValue("1700");
  await press(page, "Complete count");
  await expect(page.getByText(/^The server rejected these values\. .* This count has already ended\.$/)).toBeVisible();
  await expect(page.getByLabel("Counted amount for the closing count (₹)")).toHaveValue("");
  const { session } = await detail();
  await colleague("cashSessions.countAbandon", { countId: session.activeCount.id, reason: "Later" });

  const { handover } = await colleague("cashSessions.handoverStart", { sessionId, outgoingAssignmentId, incomingAssignmentId, ...key() });
  await choose(page, "Parts of the session", "Handover");
  await readAgain();
  const own = page.getByLabel("Your counted amount (₹)");
  await own.fill("1650");
  await colleague("cashSessions.handoverAcknowledge", { handoverId: handover.id, side: "incoming", countedAmountMinor: 160_000, ...key() });
  await press(page, "Acknowledge handover");
  await expect(page.getByText(/This side has already acknowledged the handover\.$/)).toBeVisible();
  await expect(own).toHaveValue("");
  expect((await detail()).handovers[0].events).toMatchObject([{ side: "incoming", countedAmountMinor: 160_000 }]);
  await colleague("cashSessions.handoverCancel", { handoverId: handover.id, reason: "Later", ...key() });

  const removalMovementId = (await detail()).deposits[0].removalMovementId;
  const verify = async (amountMinor: number, bankTransactionReference: string) => {
    const evidence = { accountReference: "Main", bankTransactionReference, evidenceKind: "citation", evidenceReference: "Statement" };
    return (await colleague("cashSessions.depositVerify", { removalMovementId, amountMinor, ...evidence, ...key() })).deposit.verifications.at(-1).id;
  };
  const verificationId = await verify(10_000, "TX1");
  await choose(page, "Parts of the session", "Deposits");
  await readAgain();
  await expect(page.getByText(/TX1/)).toBeVisible();
  await fill(page, { "Correction reason": "Typed twice" });
  await colleague("cashSessions.depositCorrect", { verificationId, reason: "Typed twice", ...key() });
  await verify(20_000, "TX2");
  await press(page, "Correct bank verification");
  await expect(page.getByText(/already corrected/)).toBeVisible();
  await expect(page.getByText(/TX2/)).toBeVisible();
  expect((await detail()).deposits[0].verifiedAmountMinor).toBe(20_000);
});

test("whoever closes a drawer while it sends is told wherever they are by then, unless it was saved", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await openCash(page);
  /** Closes the sheet before the server has answered. */
  const leave = async (procedure: string, button: string, sending: string) => {
    const letAnswer = await holdRequests(page, `**/cashSessions/${procedure}`);
    await press(page, button);
    await expect(page.getByText(sending)).toBeVisible();
    await page.keyboard.press("Escape");
    return letAnswer;
  };
  const told = page.getByRole("alertdialog");
  await openDrawer(page, MAIN, "Open$", "Movements");
  await fill(page, { "Amount (₹)": "10", Description: "Tea", "Payee (counterparty, required for an expense)": "Stall" });
  await trial.post("faults", { path: "cashSessions.movementRecord", kind: "status", status: 409, error: "This cash session is closed.", times: 1 });
  const answerMovement = await leave("movementRecord", "Record movement", "Sending. Wait for the server to answer.");
  await openTab(page, "Attendance");
  answerMovement();
  await expect(told.getByRole("heading", { name: "Movement — refused" })).toBeVisible();
  await expect(told).toContainText(/This cash session is closed\.\s*Kind: expense\s*Amount: ₹10\.00\s*Description: Tea/);
  await press(page, "OK");

  await openTab(page, "Finance");
  await openDrawer(page, MAIN, "Open$", "Counts");
  await press(page, "Baseline count");
  await confirmed(page);
  await openDrawer(page, MAIN, "count in progress", "Counts");
  await fill(page, { "Counted amount for the baseline count (₹)": "1700" });
  await trial.post("faults", { path: "cashSessions.countComplete", kind: "status", status: 403, times: 1 });
  const answerCount = await leave("countComplete", "Complete count", "Completing…");
  answerCount();
  await expect(told.getByRole("heading", { name: "Complete count" })).toBeVisible();
});

test("a late answer leaves what is being typed elsewhere", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await openCash(page);
  const before = await cashIn(page, MAIN);
  const letAnswer = await holdRequests(page, "**/cashSessions/movementRecord");
  await openDrawer(page, MAIN, "Open$", "Movements");
  await recordExpense(page);
  await expect(page.getByText("Sending. Wait for the server to answer.")).toBeVisible();
  await page.keyboard.press("Escape");
  await page.getByRole("checkbox", { name: "Open session" }).click();
  await page.getByRole("radio", { name: "Counted opening" }).click();
  await fill(page, { "Counted opening (₹)": "2000" });
  letAnswer();
  await expect(drawer(page, MAIN, rupees(before - 10))).toBeAttached();
  await expect(page.getByLabel("Counted opening (₹)")).toHaveValue("2000");
});

for (const { currency, label, opened, spent, left } of [
  { currency: "JPY", label: "Counted opening (JPY)", opened: "5,000", spent: "1200", left: "JP¥3,800" },
  { currency: "KWD", label: "Counted opening (KWD)", opened: "12.5", spent: "0.125", left: "KWD\\s12.375" },
]) {
  test(`a drawer in ${currency} shows what was typed, in its own decimals`, async ({ page, trial }) => {
    await signIn(page, trial, "new@tovrek.test");
    await callsOf(page.request, trial)("onboardingOwner", {
      fullName: "Nila Das",
      businessName: "Rope & Ring",
      city: "Kochi",
      timezone: "Asia/Kolkata",
      currency,
    });
    await openCash(page);
    await page.getByRole("checkbox", { name: "Open session" }).click();
    await expect(page.getByText(`Currency ${currency}, from the business profile.`)).toBeVisible();
    await page.getByRole("radiogroup", { name: "Branch" }).getByRole("radio").click();
    await page.getByRole("radio", { name: "Counted opening" }).click();
    await fill(page, { [label]: opened });
    await press(page, "Open session");
    await openDrawer(page, ".+", "Open$", "Movements");
    await recordMovement(page, "Manual outflow", { "Amount (₹)": spent, Description: "Ice" });
    await expect(drawer(page, ".+", `${left}\\. Open`)).toBeVisible();
  });
}

test("an open sheet gets no lower where another part of it is shorter, so that the next tap does not close it", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await openCash(page);
  await openDrawer(page, MAIN, "", "Movements");
  await expect(button(page, "Record movement")).toBeVisible();
  const heading = page.getByRole("heading", { name: `${MAIN} · Open` });
  const top = async () => {
    // It has come to rest by then.
    await heading.click({ trial: true });
    return (await heading.boundingBox())!.y;
  };
  const before = await top();
  await choose(page, "Parts of the session", "Counts");
  await expect(button(page, "Closing count")).toBeVisible();
  expect(await top()).toBeCloseTo(before, 0);
});

test("a full drawer opens at once, and stays usable on a small screen with large text", async ({ page, trial }) => {
  // Hundreds of records are made first.
  test.slow();
  await signIn(page, trial, "owner@tovrek.test");
  const sessions = await trial.get<{ id: string; state: string }[]>("records?kind=cashSessions");
  const open = sessions.find(({ state }) => state === "open");
  const [gym] = await trial.get<{ gymId: string }[]>("records?kind=staffAssignments");
  const write = callsOf(page.request, trial, gym?.gymId);
  const assignments = await trial.get<{ id: string; role: string }[]>("records?kind=staffAssignments");
  const admin = assignments.find(({ role }) => role === "admin");
  const key = () => ({ requestKey: crypto.randomUUID() });
  const sessionId = open?.id;
  const water = { sessionId, kind: "expense", amountMinor: 100, counterparty: "Cans" };
  for (let tens = 0; tens < 20; tens += 1) {
    const descriptions = Array.from({ length: 10 }, (_, count) => `Water ${10 * tens + count}`);
    await Promise.all(descriptions.map((description) => write("cashSessions.movementRecord", { ...water, description, ...key() })));
  }
  for (let count = 0; count < 50; count += 1) {
    const { handover } = await write("cashSessions.handoverStart", { sessionId, outgoingAssignmentId: null, incomingAssignmentId: admin?.id, ...key() });
    await write("cashSessions.handoverCancel", { handoverId: handover.id, reason: "Later", ...key() });
  }
  const branches = await trial.get<{ id: string; name: string }[]>("records?kind=branches");
  const branchId = branches.find(({ name }) => name === SECOND)?.id;
  for (let count = sessions.length; count < 101; count += 1) {
    const { session } = await write("cashSessions.open", { branchId, currency: "INR", opening: { kind: "unspecified" }, ...key() });
    const closing = await write("cashSessions.countStart", { sessionId: session.id, purpose: "closing", ...key() });
    await write("cashSessions.countComplete", { countId: closing.count.id, countedAmountMinor: 100 });
  }
  await page.setViewportSize({ width: 320, height: 640 });
  await openCash(page);
  await drawer(page, MAIN).waitFor();
  await enlargeText(page);
  await page.getByRole("radio", { name: "All sessions" }).click();
  await expect(drawer(page, ".+")).toHaveCount(100);
  expect([await cutOffTexts(page), await smallControls(page)]).toEqual([[], []]);
  await openDrawer(page, MAIN, "Open$", "Movements");
  for (const [tab, shown] of [
    ["Movements", "Record movement"],
    ["Counts", "Closing count"],
    ["Handover", "Start staff handover"],
    ["Deposits", "Verify bank credit"],
  ] as const) {
    await choose(page, "Parts of the session", tab);
    await page.getByRole("button", { name: shown, exact: true }).scrollIntoViewIfNeeded();
    expect([tab, await cutOffTexts(page), await smallControls(page)]).toEqual([tab, [], []]);
  }
  expect(await seriousFindings(page)).toEqual([]);

  await choose(page, "Parts of the session", "Movements");
  await trial.post("faults", { path: "cashSessions.movementRecord", kind: "lost-answer", times: 1 });
  await recordExpense(page);
  const unclear = page.getByRole("heading", { name: "Movement — not confirmed as saved" });
  await expect(page.getByRole("button", { name: "Retry the same request" })).toBeVisible();
  await page.keyboard.press("Escape");
  await drawer(page, MAIN, "Open$").click();
  await expect(page.getByText("Expense · Water 5", { exact: true })).toBeAttached();
  await expect(unclear).toBeInViewport();
});
