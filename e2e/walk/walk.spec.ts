import { waitForSync } from "../front-desk/desk";
import { expect, test } from "../journey";
import { signIn } from "../sign-in";
import { Walk } from "./walk";

type Way = { role: string; colorScheme: "light" | "dark"; offline?: boolean; part?: string; only?: RegExp };

const PARTS = {
  "the desk": /^\/staff\/live(\/(display|needs-attention|payments.*|attendance))?$/,
  members: /^\/staff\/live\/members/,
  finance: /^\/staff\/live\/finance/,
  more: /^\/staff\/live\/more/,
};

/**
 * Nothing here runs by itself. `WALK=short npx playwright test e2e/walk` goes through each part once; `WALK=long` sends every role
 * everywhere, in both looks, with and without a network, and keeps pictures in build/walk.
 */
const isLong = process.env.WALK === "long";

const SHORT_WAYS: Way[] = [
  ...Object.entries(PARTS).map(([part, only]) => ({ role: "owner", colorScheme: "light" as const, part, only })),
  { role: "admin", colorScheme: "dark", part: "more", only: PARTS.more },
  { role: "manager", colorScheme: "light" },
  { role: "both", colorScheme: "dark" },
  { role: "reception", colorScheme: "dark", part: "the desk", only: PARTS["the desk"] },
  { role: "reception", colorScheme: "light", offline: true },
  { role: "trainer", colorScheme: "dark" },
];

const LONG_WAYS: Way[] = ["owner", "admin", "manager", "reception", "trainer", "both"].flatMap((role) =>
  (["light", "dark"] as const).flatMap((colorScheme) => [false, true].map((offline) => ({ role, colorScheme, offline }))),
);

const WAYS = isLong ? LONG_WAYS : process.env.WALK ? SHORT_WAYS : [];

for (const { role, colorScheme, offline = false, part = "everything", only } of WAYS) {
  const name = `${role}, ${colorScheme}, ${offline ? "without a network" : "online"}`;
  test(`${part} can be pressed, read and left again: ${name}`, async ({ page, trial, context }) => {
    test.setTimeout(3_600_000);
    await page.setViewportSize({ width: 320, height: 640 });
    await page.emulateMedia({ colorScheme });
    const walk = new Walk(page, trial, { only, pictures: isLong ? `build/walk/${name}` : undefined });
    await signIn(page, trial, `${role}@tovrek.test`);
    await page.goto("/staff/live");
    if (offline) {
      await waitForSync(page);
      // It brings the code of every screen, which a phone holds from the beginning.
      await page.waitForFunction(() => navigator.serviceWorker.controller);
      await context.setOffline(true);
    }
    await walk.everything();
    expect(walk.findings).toEqual([]);
  });
}
