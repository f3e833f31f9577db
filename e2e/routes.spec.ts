/*
 * Signs in as the owner and opens a fixed table of addresses, expecting a known heading on each
 * and no uncaught script error along the way. A second group of tests repeats the visit for four
 * screens on an emulated phone with safe-area insets. There it measures the top heading and the
 * lowest control against the insets, and compares the background colour at the control with that
 * at the screen's bottom edge.
 */
import { expect, test } from "./journey";
import { signIn } from "./sign-in";

const ID = "0b0e8c1a-3c0d-4f5a-9d1b-1e2f3a4b5c6d";

/** Every screen with the heading by which it is known, opened by its typed address. */
const SCREENS: [path: string, heading: string][] = [
  ["/welcome", "Tovrek Gym"],
  ["/staff/login", "Staff sign-in"],
  ["/setup", "Set up your gym"],
  ["/terms", "Terms and privacy"],
  ["/waiting", "Waiting for approval"],
  ["/staff/live", "Today"],
  ["/staff/live/members", "Members"],
  ["/staff/live/members/add", "Add a member"],
  [`/staff/live/members/${ID}`, "Member record"],
  [`/staff/live/members/check-in/${ID}`, "Live check-in"],
  ["/staff/live/attendance", "Attendance"],
  ["/staff/live/finance", "Finance"],
  ["/staff/live/more", "More"],
  ["/staff/live/more/announcements", "Announcements"],
  ["/staff/live/more/notifications", "Notifications"],
  ["/staff/live/more/plans", "Membership plans"],
  ["/staff/live/more/settings", "Settings"],
  ["/staff/live/more/team", "Team & branches"],
  [`/staff/live/more/team/staff/${ID}`, "Staff member"],
  [`/staff/live/more/team/staff/${ID}/permissions`, "Permissions"],
  ["/staff/live/display", "Gym QR display"],
  ["/staff/live/needs-attention", "Needs attention"],
  ["/staff/live/payments/record", "Record payment"],
];

test("every address opens its screen, and none breaks", async ({ page, trial }) => {
  const broken: string[] = [];
  // Registered before the sign-in, so errors thrown there count too. The address is read when the
  // error occurs, which ties it to the screen that raised it.
  page.on("pageerror", (error) => broken.push(`${page.url()}: ${error}`));
  await signIn(page, trial, "owner@tovrek.test");
  for (const [path, heading] of SCREENS) {
    await page.goto(path);
    // A name may head more than one element, and a locator that matches several would fail, hence
    // the first. The path serves as the message, so a failure names the address.
    await expect(page.getByRole("heading", { name: heading, exact: true }).first(), path).toBeVisible();
  }
  expect(broken).toEqual([]);
});

const NOTCH = 47;
const HOME_BAR = 34;

for (const [path, control] of [
  ["/welcome", "Get started"],
  ["/setup", "Create my gym"],
  ["/staff/live", "More"],
  ["/staff/live/payments/record", "Record pending report"],
] as const) {
  test(`a notch and a home bar lie over no control of ${path}, and what stands at its end reaches to the edge`, async ({ page, trial }) => {
    const phone = await page.context().newCDPSession(page);
    // The insets must be in force before the screen is laid out. This goes through the DevTools
    // protocol, so it needs a Chromium browser.
    await phone.send("Emulation.setSafeAreaInsetsOverride", { insets: { top: NOTCH, topMax: NOTCH, bottom: HOME_BAR, bottomMax: HOME_BAR } });
    await signIn(page, trial, "owner@tovrek.test");
    const [gym] = await trial.get<{ id: string }[]>("records?kind=gyms");
    await page.goto(`${path}?businessId=${gym?.id}`);
    const last = page.getByRole(control === "More" ? "tab" : "button", { name: control });
    await expect(last).toBeInViewport();
    expect((await page.getByRole("heading", { level: 1 }).boundingBox())!.y).toBeGreaterThanOrEqual(NOTCH);
    const { y, height } = (await last.boundingBox())!;
    // In a viewport 800 pixels high, the control has to end at 766 or above.
    expect(y + height).toBeLessThanOrEqual(page.viewportSize()!.height - HOME_BAR);
    const colours = await page.evaluate(
      (rows) =>
        rows.map((row) => {
          let part = document.elementFromPoint(4, row);
          // The topmost element is often transparent, so the search climbs to the nearest ancestor
          // that paints a background.
          while (part && getComputedStyle(part).backgroundColor === "rgba(0, 0, 0, 0)") part = part.parentElement;
          return part && getComputedStyle(part).backgroundColor;
        }),
      [y + height - 1, page.viewportSize()!.height - 1],
    );
    expect(colours[1]).toBe(colours[0]);
  });
}
