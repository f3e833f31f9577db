/*
 * Follows a phone from its first start to a gym: welcome, sign-in by code, terms, setting up a gym
 * or waiting for an invitation. Most steps go through the screens by hand, because the way from
 * one to the next is what is checked. Delays, failures and a shifted clock on the trial server
 * bring about the awkward moments, such as a sign-in that settles after the user has moved on. The
 * last test goes through the screens before the gym for accessibility and large text.
 */
import { expect, test } from "../journey";
import { readAgain } from "../members/open-member";
import { cutOffTexts, enlargeText, seriousFindings, smallControls } from "../page-checks";
import { sentCalls } from "../sent-calls";
import { signIn } from "../sign-in";
import { acceptTerms, askForCode, codeFor, enterCode, signInByHand, today } from "./sign-in-by-hand";

const EMAIL = "reception@tovrek.test";
/**
 * The same words answer a wrong code and an expired one, so the screen does not tell which it was.
 */
const REFUSED = "That code is not valid, has expired, or was already used.";

test("a new phone tells about itself, signs in with a right code only, and asks for the terms once", async ({ page, trial }) => {
  // An old link leads nowhere else.
  await page.goto("/staff/old/address");
  await expect(page.getByText("Check members in, fast")).toBeInViewport();
  await page.getByRole("tab", { name: "Keeps working offline" }).click();
  await expect(page.getByText("Keeps working offline", { exact: true })).toBeInViewport();
  expect(await seriousFindings(page)).toEqual([]);
  await page.getByRole("button", { name: "Get started" }).click();

  await page.getByLabel("Work email").fill("nobody@nowhere");
  await page.getByRole("button", { name: "Send code" }).click();
  await expect(page.getByText("Enter a valid email address.")).toBeVisible();
  await askForCode(page, EMAIL);
  const code = await codeFor(trial, EMAIL);
  // The real code could happen to be 000000; then 111111 is typed, so that the attempt is wrong in
  // either case.
  await enterCode(page, code === "000000" ? "111111" : "000000");
  await expect(page.getByText(REFUSED)).toBeVisible();
  // After a refusal the address must still be there, or the next try would begin from nothing.
  await expect(page.getByLabel("Work email")).toHaveValue(EMAIL);
  // An hour later the right code has expired, and must be refused like the wrong one.
  await trial.post("clock", { now: new Date(Date.now() + 3_600_000).toISOString() });
  await enterCode(page, code);
  await expect(page.getByText(REFUSED)).toBeVisible();
  // The clock goes back before a new code is asked for, so that its lifetime is counted from the
  // real time.
  await trial.post("clock", { now: null });

  await page.getByRole("link", { name: "Use a different email" }).click();
  await askForCode(page, EMAIL);
  const digits = await codeFor(trial, EMAIL);
  const field = page.getByLabel("Six-digit code");
  await field.focus();
  // As pasted out of the e-mail.
  await page.keyboard.insertText(`${digits.slice(0, 3)} - ${digits.slice(3)}`);
  await expect(field).toHaveValue(digits);
  await page.keyboard.press("Enter");
  await acceptTerms(page);
  await expect(today(page)).toBeVisible();

  // A second start with the session kept: today's screen appears without the terms being asked for
  // again.
  await page.goto("/");
  await expect(today(page)).toBeVisible();
});

test("a new phone whose network goes before the sign-in was loaded goes on as soon as it is back", async ({ page, context }) => {
  await page.goto("/welcome");
  const code = "**/_expo/static/js/**";
  // Set after the welcome screen has loaded, so what fails is the script that the sign-in still
  // needs. Here the constant is a pattern for addresses, not a sign-in code.
  await context.route(code, (route) => route.abort());
  await page.getByRole("button", { name: "Get started" }).click();
  await expect(page.getByRole("button", { name: "Opening sign-in…" })).toBeVisible();
  // Leaves time for loading to fail before the network returns. After that nothing is pressed: the
  // page has to go on by itself.
  await page.waitForTimeout(500);
  await context.unroute(code);
  await expect(page.getByRole("heading", { name: "Staff sign-in" })).toBeVisible();
});

test("a sign-in that the server confirms only later no longer reads as failed", async ({ page, trial }) => {
  await page.goto("/staff/login");
  await askForCode(page, EMAIL);
  // The page asks again by itself.
  await trial.post("faults", { path: "auth/get-session", kind: "status", status: 503, times: 1000 });
  await enterCode(page, await codeFor(trial, EMAIL));
  await expect(page.getByText("the session could not be confirmed", { exact: false })).toBeVisible();
  // Ends the failures, so that the next reading can confirm the session.
  await trial.post("faults");
  await readAgain(page);
  await expect(page.getByText(EMAIL)).toBeVisible();
  // Checked after the address is shown, when the confirmed state has replaced the warning.
  await expect(page.getByText(/could not be confirmed|Enter it below/)).toHaveCount(0);
});

test("whoever opens the gym before a slow sign-in has settled is left at work there", async ({ page, trial }) => {
  // Asked for the unsent saves of an earlier sign-in; the gate asks again.
  await trial.post("faults", { path: "me", kind: "delay", ms: 3000, times: 1 });
  // The wait is set up before the sign-in, since the request could be gone by the time a later
  // line asks for it. It is awaited further down.
  const slow = page.waitForRequest(/rpc\/me/);
  await signInByHand(page, trial, EMAIL);
  // Opens the gym by hand while the first answer is still held back for three seconds.
  await page.getByRole("button", { name: "Open live staff app" }).click();
  await acceptTerms(page);
  await expect(today(page)).toBeVisible();
  const opened: string[] = [];
  // Listens from here on, so the way into the gym does not count; only what the late answer sets
  // off would be noted.
  page.on("framenavigated", (frame) => opened.push(new URL(frame.url()).pathname));
  await (await slow).response();
  // A redirect would follow the answer shortly after, so the list is read after a short pause.
  await page.waitForTimeout(300);
  expect(opened).not.toContain("/gate");
});

test("after a sign-out nothing of a slow sign-in follows", async ({ page, trial }) => {
  await trial.post("faults", { path: "me", kind: "delay", ms: 2000, times: 1 });
  const slow = page.waitForRequest(/rpc\/me/);
  await signInByHand(page, trial, EMAIL);
  await page.getByRole("button", { name: "Sign out" }).click();
  // The typed address serves as the mark: if the slow sign-in still moved or reset the page, it
  // would be lost.
  await page.getByLabel("Work email").fill("owner@tovrek.test");
  await (await slow).response();
  await page.waitForTimeout(500);
  await expect(page.getByLabel("Work email")).toHaveValue("owner@tovrek.test");
});

test("a new owner sets up a first gym and lands in it", async ({ page, trial }) => {
  await signInByHand(page, trial, "new@tovrek.test");
  await expect(page.getByRole("heading", { name: "Set up your gym" })).toBeVisible();
  await page.getByRole("checkbox").click();
  await page.getByRole("button", { name: "Create my gym" }).click();
  // Of the empty fields, the name gets the focus, and its message must be on the screen, not just
  // in the document.
  await expect(page.getByLabel("Full name (required)")).toBeFocused();
  await expect(page.getByText("Enter your full name.")).toBeInViewport();
  await expect(page.getByText("Enter your city.")).toBeVisible();
  expect(await seriousFindings(page)).toEqual([]);

  await page.getByLabel("Full name (required)").fill("Meera Iyer");
  await page.getByLabel("Business name (required)").fill("Lakeside Gym");
  await page.getByLabel("City (required)").fill("Mysuru");
  // The gym is made, and only the acceptance goes out again.
  await trial.post("faults", { path: "legal-acceptance", kind: "no-answer", times: 1 });
  await page.getByRole("button", { name: "Create my gym" }).click();
  await expect(page.getByText("Your gym was created, but acceptance could not be recorded.", { exact: false })).toBeVisible();
  // Large text above the keyboard of a small phone: the message alone would fill the screen.
  const large = await enlargeText(page);
  await page.setViewportSize({ width: 320, height: 315 });
  await page.getByLabel("City (required)").focus();
  // A tenth of the field may be cut off, but the button below must be seen whole.
  await expect(page.getByLabel("City (required)")).toBeInViewport({ ratio: 0.9 });
  await expect(page.getByRole("button", { name: "Retry acceptance recording" })).toBeInViewport({ ratio: 1 });
  // Takes the large text away again before the window grows, so the rest runs at normal size.
  await large.evaluate((style) => (style as Element).remove());
  await page.setViewportSize({ width: 360, height: 640 });
  await page.getByRole("button", { name: "Retry acceptance recording" }).click();
  await expect(page.getByText("Lakeside Gym").first()).toBeVisible();
  await expect(page.getByRole("button", { name: "Check in", exact: true })).toBeVisible();
  // Both presses together may set up the gym once. A retry that began from the start would show as
  // a second call.
  expect(await sentCalls(trial, "onboardingOwner")).toHaveLength(1);
});

test("an account without a gym waits, is invited and gets in", async ({ page, trial, browser }) => {
  await signInByHand(page, trial, "former@tovrek.test");
  await expect(page.getByRole("heading", { name: "Waiting for approval" })).toBeVisible();
  // Nothing has changed yet, so asking again must leave the account waiting.
  await page.getByRole("button", { name: "Check again" }).click();
  await expect(page.getByRole("heading", { name: "Waiting for approval" })).toBeVisible();

  // A page made from the browser has its own context, so the owner's session does not replace the
  // waiting one. It needs the base address for the relative paths used below.
  const owner = await browser.newPage({ baseURL: trial.origin });
  await signInByHand(owner, trial, "owner@tovrek.test");
  await acceptTerms(owner);
  await expect(today(owner)).toBeVisible();
  const gyms = await trial.get<{ id: string; name: string }[]>("records?kind=gyms");
  // Sent through the owner's page, whose cookies go along with the request.
  const invited = await owner.request.post(`/api/v1/businesses/${gyms[0]!.id}/invitations`, {
    data: { email: "former@tovrek.test", role: "reception" },
    headers: { "expo-origin": "tovrek://" },
  });
  expect(await invited.json()).toMatchObject({ status: "invited" });
  await trial.post("invitation", { email: "former@tovrek.test" });
  await page.getByRole("button", { name: "Check again" }).click();
  await acceptTerms(page);
  await expect(page.getByRole("button", { name: "Find a member" })).toBeVisible();
});

test("before the gym every screen passes the accessibility checker, and keeps its texts in reach at twice their size", async ({ page, trial }) => {
  await page.setViewportSize({ width: 320, height: 640 });
  // Enlarging comes last: the accessibility and control-size checks are meant for normal text, and
  // the next path loads a new document without the added style.
  const look = async (path: string, heading: string) => {
    await page.goto(path);
    await expect(page.getByRole("heading", { name: heading })).toBeVisible();
    // A screen still loading would pass with hardly anything on it, so its placeholders must be
    // gone first.
    await expect(page.getByText(/^(Loading|Checking)/)).toHaveCount(0);
    expect(await seriousFindings(page)).toEqual([]);
    expect(await smallControls(page)).toEqual([]);
    await enlargeText(page);
    expect(await cutOffTexts(page)).toEqual([]);
  };
  await look("/welcome", "Tovrek Gym");
  await look("/staff/login", "Staff sign-in");
  // The screens above are looked at without a session and those below with one, so the sign-in
  // screen is checked in both states.
  await signIn(page, trial, "new@tovrek.test");
  await look("/setup", "Set up your gym");
  await look("/terms", "Terms and privacy");
  await look("/waiting", "Waiting for approval");
  await look("/staff/login", "Staff sign-in");
});
