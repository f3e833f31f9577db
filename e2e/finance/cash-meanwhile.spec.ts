/*
 * Plays two people, or one person and a late answer, against the same cash drawer. The page is
 * worked by hand while a colleague's calls go straight to the server, or while an answer is
 * delayed, lost or held back. The order matters throughout: the page must have shown the old state
 * before the colleague changes it, and the change must be complete before the page sends. The
 * tests then look at what the page says, what is left in its fields and, where a wrong save could
 * hide, what the server has stored.
 */
import { choose, fill, press } from "../controls";
import { actAs, callsOf } from "../gym-calls";
import { holdRequests } from "../hold-requests";
import { expect, test } from "../journey";
import { openTab } from "../open-tab";
import { signIn } from "../sign-in";
import { cashIn, confirmed, drawer, MAIN, openCash, openDrawer, recordExpense, rupees, SECOND } from "./cash-drawer";

test("an expense whose answer takes longer than half a minute is held, and a count whose answer was lost is found among the records", async ({
  page,
  trial,
}) => {
  await signIn(page, trial, "owner@tovrek.test");
  // The clock is installed before the cash page loads, so that the timers of that page can be
  // moved forward later.
  await page.clock.install();
  await openCash(page);
  const before = await cashIn(page, MAIN);
  await openDrawer(page, MAIN, "Open$", "Movements");
  // Three real seconds are enough to keep the answer away while the page's own clock jumps ahead
  // by thirty. The test sees the time limit pass without waiting for it.
  await trial.post("faults", { path: "cashSessions.movementRecord", kind: "delay", ms: 3000, times: 1 });
  await recordExpense(page);
  await expect(page.getByText("Sending. Wait for the server to answer.")).toBeVisible();
  await page.clock.fastForward(30_000);
  await expect(page.getByText(/^Not confirmed as saved/)).toBeVisible();
  await page.keyboard.press("Escape");
  // No sum is given, because the list may or may not have counted the expense by now. The
  // unconfirmed request has to be there again although the sheet was closed.
  await openDrawer(page, MAIN, "", "Movements");
  await press(page, "Retry the same request");
  await confirmed(page);

  // The expense was sent twice, but the drawer is only ₹10 lower. A second booking would make it
  // ₹20, and this row would not be found.
  await openDrawer(page, MAIN, rupees(before - 10), "Counts");
  await press(page, "Baseline count");
  await confirmed(page);
  await openDrawer(page, MAIN, "count in progress", "Counts");
  // Nothing is pressed again after this lost answer. The page must find the completed count in the
  // records by itself, which shows in the new expected sum and in the button for a further
  // baseline count.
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
  // A fresh key for each call, so that no two of the colleague's writes count as one request.
  const key = () => ({ requestKey: crypto.randomUUID() });

  await page.getByRole("checkbox", { name: "Between-session change" }).click();
  const prior = page.getByRole("radio", { name: new RegExp(`^${SECOND} · INR · closed`) });
  // The closed session has to be chosen before the colleague opens a new one, since the change is
  // then sent for a branch whose drawer is no longer between sessions.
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
  // 10_000 paise are ₹100, which takes the drawer from ₹1,000 to ₹900. The colleague later counts
  // exactly that, 90_000, to close the session.
  await colleague("cashSessions.movementRecord", { sessionId, kind: "manual_outflow", amountMinor: 10_000, description: "Float", ...key() });
  await openDrawer(page, SECOND, "Open$", "Counts");
  await expect(page.getByLabel(/^Expected in drawer: ₹900\.00/)).toBeVisible();
  // The sheet is already open on a running session when the colleague closes it. The press that
  // follows is refused, and the sheet must turn to the closed state instead of looking as if a
  // count had begun.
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
  // Stands in for coming back to the browser tab, upon which the page reads its data anew. It does
  // not wait for that reading, so a check for the new text follows where the next step depends on
  // it.
  const readAgain = () => page.evaluate(() => document.dispatchEvent(new Event("visibilitychange")));
  const detail = () => colleague("cashSessions.detail", { sessionId });
  await openCash(page);

  // A closing count would close the session.
  const { count } = await colleague("cashSessions.countStart", { sessionId, purpose: "baseline", ...key() });
  await openDrawer(page, MAIN, "count in progress", "Counts");
  const counted = page.getByLabel(/^Counted amount/);
  await counted.fill("1700");
  await colleague("cashSessions.countAbandon", { countId: count.id, reason: "Again" });
  // The figure was typed for a baseline count that is now replaced by a closing one. Sent to the
  // new count, 1700 would close the session. The field therefore stays with the old count until
  // the server refuses it, and the closing count starts with an empty field.
  await colleague("cashSessions.countStart", { sessionId, purpose: "closing", ...key() });
  await readAgain();
  await expect(page.getByText("Closing count in progress")).toBeVisible();
  await expect(page.getByLabel("Counted amount for the baseline count (₹)")).toHaveValue("1700");
  await press(page, "Complete count");
  await expect(page.getByText(/^The server rejected these values\. .* This count has already ended\.$/)).toBeVisible();
  await expect(page.getByLabel("Counted amount for the closing count (₹)")).toHaveValue("");
  const { session } = await detail();
  // The id kept above belongs to the abandoned baseline count, so the running one is looked up. It
  // has to end before the handover starts.
  await colleague("cashSessions.countAbandon", { countId: session.activeCount.id, reason: "Later" });

  const { handover } = await colleague("cashSessions.handoverStart", { sessionId, outgoingAssignmentId, incomingAssignmentId, ...key() });
  await choose(page, "Parts of the session", "Handover");
  await readAgain();
  const own = page.getByLabel("Your counted amount (₹)");
  await own.fill("1650");
  // The outgoing side is acknowledged with ₹1,600 while ₹1,650 stands typed for it in the page.
  // The page's figure must neither replace that nor pass to the incoming side, so the stored
  // events hold the colleague's entry alone.
  await colleague("cashSessions.handoverAcknowledge", { handoverId: handover.id, side: "outgoing", countedAmountMinor: 160_000, ...key() });
  await press(page, "Acknowledge handover");
  await expect(page.getByText(/This side has already acknowledged the handover\.$/)).toBeVisible();
  await expect(own).toHaveValue("");
  expect((await detail()).handovers[0].events).toMatchObject([{ side: "outgoing", countedAmountMinor: 160_000 }]);
  await colleague("cashSessions.handoverCancel", { handoverId: handover.id, reason: "Later", ...key() });

  const removalMovementId = (await detail()).deposits[0].removalMovementId;
  // The answer carries the whole deposit. The verification just made is the last in its list, and
  // its id is needed for the correction.
  const verify = async (amountMinor: number, bankTransactionReference: string) => {
    const evidence = { accountReference: "Main", bankTransactionReference, evidenceKind: "citation", evidenceReference: "Statement" };
    return (await colleague("cashSessions.depositVerify", { removalMovementId, amountMinor, ...evidence, ...key() })).deposit.verifications.at(-1).id;
  };
  const verificationId = await verify(10_000, "TX1");
  await choose(page, "Parts of the session", "Deposits");
  await readAgain();
  await expect(page.getByText(/TX1/)).toBeVisible();
  await fill(page, { "Correction reason": "Typed twice" });
  // The reason was typed for TX1. By the time it is sent, TX1 has been corrected and TX2 stands in
  // its place, so the press must be refused and not undo TX2. The verified sum of 20_000 shows
  // that TX2 still counts and TX1 does not.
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
    // The hold is in place before the press, so the answer cannot come first. The caller gets the
    // function that lets it through, and decides where the user is by then.
    const letAnswer = await holdRequests(page, `**/cashSessions/${procedure}`);
    await press(page, button);
    await expect(page.getByText(sending)).toBeVisible();
    await page.keyboard.press("Escape");
    return letAnswer;
  };
  const told = page.getByRole("alertdialog");
  await openDrawer(page, MAIN, "Open$", "Movements");
  await fill(page, { "Amount (₹)": "10", Description: "Tea", "Payee (counterparty, required for an expense)": "Stall" });
  // The refusal arrives on another tab, where the form is out of sight. The dialog therefore
  // repeats what was typed, so that it need not be remembered.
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
  // This time the user stays on the finance page and has closed only the sheet. The refusal must
  // still be told, although no form is left to show it.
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
  // The lower sum proves that the late answer has taken effect. Without this wait the next check
  // could pass before the answer had any chance to disturb the field.
  await expect(drawer(page, MAIN, rupees(before - 10))).toBeAttached();
  await expect(page.getByLabel("Counted opening (₹)")).toHaveValue("2000");
});
