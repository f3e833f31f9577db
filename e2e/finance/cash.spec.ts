/*
 * Works cash drawers from opening to closing through the page, mostly while the answers to its
 * saves go missing. A save is pressed, a fault set on the trial server spoils the answer, and the
 * same request is sent again. The next step then looks for the drawer's row by the sum it should
 * hold, so money booked twice or not at all stops the journey there. Each step therefore builds on
 * the sums before it and cannot be moved alone. Other tests cover rights, currencies and a drawer
 * with very many records.
 */
import { button, choose, fill, press } from "../controls";
import { actAs, callsOf, grantFinance } from "../gym-calls";
import { expect, type Trial, test } from "../journey";
import { cutOffTexts, enlargeText, seriousFindings, smallControls } from "../page-checks";
import { sentCalls } from "../sent-calls";
import { signIn } from "../sign-in";
import { cashIn, confirmed, drawer, MAIN, openCash, openDrawer, recordExpense, recordMovement, rupees, SECOND, sendUnclear } from "./cash-drawer";

/**
 * Different ways for a save to end without a clear answer. `sendUnclear` adds the path and a limit
 * of one, so the retry meets no fault.
 */
const LOST = { kind: "lost-answer" };
const CUT = { kind: "cut-answer" };
const NEVER_SENT = { kind: "no-answer" };
const FAILED_LATE = { kind: "late-status", status: 500 };

/** Every save of the drawer that carries a key arrived twice, under one key. */
async function expectSentTwice(trial: Trial, saves: number): Promise<void> {
  // Calls without a key are left out, since the page presses those once and they would upset the
  // count.
  const keys = (await sentCalls(trial)).filter(({ path, requestKey }) => path.startsWith("cashSessions.") && requestKey).map(({ requestKey }) => requestKey);
  // For 14 saves there must be 28 calls with 14 different keys. A retry under a new key would
  // raise the second number, and a missing retry would lower the first.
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
  // This branch begins with a closed drawer, so a session can be opened there.
  await choose(page, "Branch", SECOND);
  await page.getByRole("radio", { name: "Counted opening" }).click();
  await fill(page, { "Counted opening (₹)": "2,000" });
  await send("Open session", "open", LOST);

  // The sums to come: 2,000 − 350 for the lamp is 1,650, − 1,000 for the bank is 650, and + 400
  // that comes back is 1,050.
  await openDrawer(page, SECOND, "₹2,000.00", "Movements");
  await fill(page, { "Amount (₹)": "350", Description: "Lamp", "Payee (counterparty, required for an expense)": "Bright" });
  // Done step by step instead of through `send`, because the list has to be looked at between the
  // lost answer and the retry.
  await trial.post("faults", { path: "cashSessions.movementRecord", times: 1, ...LOST });
  await press(page, "Record movement");
  // Whoever would start anew sees it first.
  await expect(page.getByText("Expense · Lamp")).toBeVisible();
  await press(page, "Retry the same request");
  await confirmed(page);

  // Starts a handover and enters the count of the outgoing side, then that of the incoming one. It
  // leaves the sheet open at the handover, for the caller to finalize or cancel. The row shows
  // ₹1,650 before and after, as a handover moves no cash.
  const handOver = async (amounts: [outgoing: string, incoming: string]) => {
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
  // ₹50 apart, so the handover cannot be finalized. It has to be cancelled before another one can
  // start.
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
  // Of the ₹1,000 removed, the bank confirms 600. The other 400 is recorded as a discrepancy
  // below, and the cash in the drawer stays at 650 through both steps.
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
  // The request alone changes nothing: the row is found at ₹650 once more. Only the approval puts
  // the ₹400 back into the drawer.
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
  // The other branch's row shows that the list is there, so that the absence of this one means
  // something.
  await expect(drawer(page, MAIN)).toBeVisible();
  await expect(drawer(page, SECOND)).toBeHidden();
  await page.getByRole("radio", { name: "All sessions" }).click();
  await expect(drawer(page, SECOND, "₹1,050.00. Closed").first()).toBeVisible();
  // The 14 are one opening, two movements, two handover starts, four acknowledgements, one
  // cancellation, three deposit steps and the start of the closing count. A step added above with
  // `send` changes this number.
  await expectSentTwice(trial, 14);
});

/**
 * The test above can use this although it stands further down, because test bodies run after the
 * whole module has loaded.
 */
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
  // The correction takes back an expense of ₹360, so that much returns to the drawer. The deposit
  // steps that follow leave the sum alone.
  const after = rupees(before + 360);
  await openDrawer(page, MAIN, rupees(before), "Movements");
  await press(page, "Correct as recording error: −₹360.00");
  await fill(page, { "Correction reason": "Paid by card" });
  await send("Record correction", "movementCorrect");

  await openDrawer(page, MAIN, after, "Deposits");
  await fill(page, { "Verified (credited) amount (₹, at most ₹1,500.00 outstanding)": "1500", ...BANK_CREDIT });
  await press(page, "Verify bank credit");
  await confirmed(page);
  // The whole ₹1,500 is now credited and nothing is outstanding, so there is no further credit to
  // verify. The credit is then taken back as an error.
  await openDrawer(page, MAIN, after, "Deposits");
  await expect(page.getByRole("button", { name: "Verify bank credit" })).toBeHidden();
  await fill(page, { "Correction reason": "Another removal" });
  await send("Correct bank verification", "depositCorrect");

  await openDrawer(page, MAIN, after, "Handover");
  await press(page, "Start staff handover");
  // With the outgoing person absent, only the incoming side counts. A reason and an approval take
  // the place of the second count.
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
  // `confirmed` waits for the sheet of a session, so the end of this form is checked by its own
  // heading.
  await expect(page.getByRole("heading", { name: "Between-session change" })).toBeHidden();
  const changes = await trial.get<{ purpose: string; amountMinor: number }[]>("records?kind=cashChanges");
  // ₹500 is 50_000 paise. A single record with this purpose shows that the retry did not add a
  // second one.
  expect(changes.filter(({ purpose }) => purpose === "Change for tomorrow")).toMatchObject([{ amountMinor: 50_000 }]);
});

test("staff at one branch work its drawer only, and read in one sentence why something was refused", async ({ page, trial, request }) => {
  await signIn(page, trial, "reception@tovrek.test");
  await openCash(page);
  await page.getByRole("radio", { name: "All sessions" }).click();
  // Once a closed session of the own branch is listed, the wider filter has taken effect, and the
  // other branch can be checked for absence.
  await expect(drawer(page, MAIN, "Closed").first()).toBeVisible();
  await expect(drawer(page, SECOND)).toHaveCount(0);
  await expect(page.getByRole("checkbox", { name: "Between-session change" })).toBeHidden();

  await page.getByRole("checkbox", { name: "Open session" }).click();
  // The form lets the branch be chosen. It is the server that refuses, and its reason must outlast
  // the reading of the list that follows.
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
  // Enter in a form that is not yet filled leads to the next field instead of sending it.
  await page.getByLabel("Amount (₹)").press("Enter");
  await expect(page.getByLabel("Description", { exact: true })).toBeFocused();
  // The separate `request` has its own cookies. With `page.request` the owner would share the
  // login of the receptionist's page.
  const owner = await actAs(request, trial, "owner@tovrek.test");
  const { sessions } = await owner("cashSessions.list");
  const sessionId = sessions.find(({ state }: { state: string }) => state === "open").id;
  // A running count blocks new movements. The refusal is a clear answer, so once the count is
  // abandoned the same form is sent with its usual button, not as a retry.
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
  // The removal may be seen at this desk, but none of the steps that settle it is offered.
  await expect(page.getByRole("button", { name: /Verify|Record discrepancy|Correct bank/ })).toHaveCount(0);
});

test("whoever works the drawer of a new branch only opens its first session", async ({ page, trial, request }) => {
  const owner = await actAs(request, trial, "owner@tovrek.test");
  await owner("branches.create", { name: "Kakkanad" });
  // The right is given for the new branch alone, and before the trainer signs in.
  await grantFinance(request, trial, "trainer@tovrek.test", "finance.cash_session.manage", "Kakkanad");
  await signIn(page, trial, "trainer@tovrek.test");
  await openCash(page);
  await expect(page.getByText("No sessions match this filter.")).toBeVisible();
  await page.getByRole("checkbox", { name: "Open session" }).click();
  await choose(page, "Branch", "Kakkanad");
  await press(page, "Open session");
  // No opening sum was entered, so the row says that the expected cash is unknown.
  await openDrawer(page, "Kakkanad", "Unknown. Open$", "Handover");
  await expect(page.getByText("No handovers yet.")).toBeVisible();
});

// Yen have no decimals: 5,000 − 1,200 is 3,800. Dinars have three: 12.5 − 0.125 is 12.375. `left`
// becomes part of a pattern, where \s also matches the no-break space that may stand between
// currency and number.
for (const { currency, label, opened, spent, left } of [
  { currency: "JPY", label: "Counted opening (JPY)", opened: "5,000", spent: "1200", left: "JP¥3,800" },
  { currency: "KWD", label: "Counted opening (KWD)", opened: "12.5", spent: "0.125", left: "KWD\\s12.375" },
]) {
  test(`a drawer in ${currency} shows what was typed, in its own decimals`, async ({ page, trial }) => {
    await signIn(page, trial, "new@tovrek.test");
    // The business must exist before the cash page opens, because the form takes its currency from
    // the profile.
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
    // The click names no branch and so works only while there is exactly one. For the same reason
    // the row is later found with ".+", which fits whatever name it has.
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
  // A trial click waits until the heading has stopped moving but does not press it. Measured
  // earlier, the position could be one from the middle of the opening movement.
  const top = async () => {
    // It has come to rest by then.
    await heading.click({ trial: true });
    return (await heading.boundingBox())!.y;
  };
  const before = await top();
  await choose(page, "Parts of the session", "Counts");
  await expect(button(page, "Closing count")).toBeVisible();
  // The heading sits at the top of the sheet, so the same height, to within half a pixel, means
  // that the sheet has not shrunk.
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
  // Makes 200 expenses, Water 0 to Water 199, ten at a time: the round with `tens` 3 makes Water
  // 30 to Water 39.
  for (let tens = 0; tens < 20; tens += 1) {
    const descriptions = Array.from({ length: 10 }, (_, count) => `Water ${10 * tens + count}`);
    await Promise.all(descriptions.map((description) => write("cashSessions.movementRecord", { ...water, description, ...key() })));
  }
  for (let count = 0; count < 50; count += 1) {
    const { handover } = await write("cashSessions.handoverStart", { sessionId, outgoingAssignmentId: null, incomingAssignmentId: admin?.id, ...key() });
    // Cancelled at once, because the next round could not start a handover while this one runs.
    await write("cashSessions.handoverCancel", { handoverId: handover.id, reason: "Later", ...key() });
  }
  const branches = await trial.get<{ id: string; name: string }[]>("records?kind=branches");
  const branchId = branches.find(({ name }) => name === SECOND)?.id;
  // Fills up to 101 sessions, one more than the 100 rows expected below, however many the trial
  // began with. Each is closed again before the next one opens at the same branch.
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
  // Each part comes with a button that belongs to it. Scrolling to that button waits until the
  // part is shown, so the checks do not measure the one before.
  for (const [tab, shown] of [
    ["Movements", "Record movement"],
    ["Counts", "Closing count"],
    ["Handover", "Start staff handover"],
    ["Deposits", "Verify bank credit"],
  ] as const) {
    await choose(page, "Parts of the session", tab);
    await page.getByRole("button", { name: shown, exact: true }).scrollIntoViewIfNeeded();
    // The tab's name is compared too, so that a failure says which part it was in.
    expect([tab, await cutOffTexts(page), await smallControls(page)]).toEqual([tab, [], []]);
  }
  expect(await seriousFindings(page)).toEqual([]);

  await choose(page, "Parts of the session", "Movements");
  await trial.post("faults", { path: "cashSessions.movementRecord", kind: "lost-answer", times: 1 });
  await recordExpense(page);
  const unclear = page.getByRole("heading", { name: "Movement — not confirmed as saved" });
  await expect(page.getByRole("button", { name: "Retry the same request" })).toBeVisible();
  await page.keyboard.press("Escape");
  // Opened without choosing a tab, as what counts is the first thing seen. The old expense shows
  // that the long list is there, and `exact` keeps Water 5 apart from Water 50. The unconfirmed
  // request must be in view above all that without scrolling.
  await drawer(page, MAIN, "Open$").click();
  await expect(page.getByText("Expense · Water 5", { exact: true })).toBeAttached();
  await expect(unclear).toBeInViewport();
});
