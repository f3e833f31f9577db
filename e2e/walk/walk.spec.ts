import { readdirSync } from "node:fs";
import type { Page } from "@playwright/test";
import { waitForSync } from "../front-desk/desk";
import { expect, test, WEB_BUILD } from "../journey";
import { signIn } from "../sign-in";
import { Walk } from "./walk";

type Way = { role: string; colorScheme: "light" | "dark"; offline?: boolean; part?: string; only?: RegExp };

const PARTS = {
  "the desk": /^\/staff\/live(\/(display|payments.*|attendance))?$/,
  members: /^\/staff\/live\/members/,
  finance: /^\/staff\/live\/finance/,
  more: /^\/staff\/live\/(more|needs-attention)/,
};

/** Set by `npm run walk`: among the other journeys nobody walks. */
const isLong = process.env.WALK === "long";

/** The longest first, so that none is left over at the end. */
const SHORT_WAYS: Way[] = [
  { role: "both", colorScheme: "dark" },
  { role: "manager", colorScheme: "light" },
  ...Object.entries(PARTS).map(([part, only]) => ({ role: "owner", colorScheme: "light" as const, part, only })),
  { role: "admin", colorScheme: "dark", part: "more", only: PARTS.more },
  { role: "reception", colorScheme: "dark", part: "the desk", only: PARTS["the desk"] },
  { role: "reception", colorScheme: "light", offline: true },
  { role: "trainer", colorScheme: "dark" },
];

/** A tab leads them to each part; the manager sees nothing of the money. */
const STAFF = ["owner", "admin", "reception"];
const LONG_WAYS: Way[] = (["light", "dark"] as const).flatMap((colorScheme) => [
  ...STAFF.flatMap((role) => Object.entries(PARTS).map(([part, only]) => ({ role, colorScheme, part, only }))),
  ...["manager", "trainer", "both"].map((role) => ({ role, colorScheme })),
  // Whoever works in two gyms has chosen none yet, and without a choice this phone has no copy.
  ...[...STAFF, "manager", "trainer"].map((role) => ({ role, colorScheme, offline: true })),
]);

const WAYS = isLong ? LONG_WAYS : process.env.WALK ? SHORT_WAYS : [];

for (const { role, colorScheme, offline = false, part = "everything", only } of WAYS) {
  const name = `${role}, ${colorScheme}, ${offline ? "without a network" : "online"}`;
  test(`${part} can be pressed, read and left again: ${name}`, async ({ page, trial, context }) => {
    test.setTimeout(1_200_000);
    // Pictures show a whole screen.
    await page.setViewportSize({ width: 320, height: isLong ? 1800 : 640 });
    await page.emulateMedia({ colorScheme, reducedMotion: "reduce" });
    const walk = new Walk(page, trial, { only, offline, pictures: isLong ? `build/walk/${name}, ${part}` : undefined });
    await signIn(page, trial, `${role}@tovrek.test`);
    await page.goto("/staff/live");
    if (offline) {
      await waitForSync(page);
      await keepAllScreens(page);
      await context.setOffline(true);
    }
    await walk.everything();
    expect(walk.findings).toEqual([]);
    // Who gets nowhere finds nothing wrong either.
    expect(walk.presses).toBeGreaterThan(30);
  });
}

/** A phone holds the code of every screen from the beginning; a browser keeps what it has loaded. */
async function keepAllScreens(page: Page): Promise<void> {
  const folder = "/_expo/static/js/web";
  const files = readdirSync(WEB_BUILD + folder).map((file) => `${folder}/${file}`);
  await page.waitForFunction(() => navigator.serviceWorker.controller);
  await page.evaluate(async (paths) => {
    for (const store of await caches.keys()) await (await caches.open(store)).addAll(paths);
  }, files);
}
