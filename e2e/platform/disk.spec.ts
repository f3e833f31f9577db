/*
 * Looks for personal data in two places where it could stay behind: the files of the browser's
 * profile, and the addresses and form fields of the pages. The first test runs a browser on a
 * folder of its own and searches the raw bytes there, once while signed in and once after the
 * sign-out. The second records each address while it works through the desk. Both first make sure
 * that there was enough to search, because an empty result would otherwise prove nothing.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium, type Page } from "@playwright/test";
import { findBrowser } from "../../scripts/find-browser";
import { anActiveMember, openSyncedDesk, type StoredMember, searchMembers } from "../front-desk/desk";
import { expect, test } from "../journey";
import { openTab } from "../open-tab";

/**
 * Directory in the origin's private file system from which the key parts are read.
 */
const KEY_PARTS = "tovrek-gym-keys";

test("no file of the browser holds a member's name or number in readable form, and after a sign-out nothing opens what is left", async ({ trial }) => {
  const folder = mkdtempSync(join(tmpdir(), "tovrek-browser-"));
  const context = await chromium.launchPersistentContext(folder, { executablePath: await findBrowser(), baseURL: trial.origin });
  try {
    const page = await context.newPage();
    const { gymId } = await openSyncedDesk(page, trial);
    await page.goto(`/staff/live/members?businessId=${gymId}`);
    await expect(page.getByText(/shown/)).toBeVisible();
    const members = (await trial.get<(StoredMember & { phone: string | null })[]>("records?kind=members")).slice(0, 20);
    // Each text is looked for as UTF-8 and as UTF-16: "Asha" is 41 73 68 61 in one and 41 00 73 00
    // 68 00 61 00 in the other. A member without a phone number gives the name twice, which does
    // no harm.
    const readable = members
      .flatMap(({ displayName, phone }) => [displayName, phone ?? displayName])
      .flatMap((text) => [Buffer.from(text), Buffer.from(text, "utf16le")]);
    // Has to be read before the sign-out, so that the last search knows which bytes should be
    // gone.
    const keyParts = await readKeyParts(page);
    // Checks number and size at once: exactly one part, of 32 bytes.
    expect(keyParts.map(({ length }) => length)).toEqual([32]);
    // Shows that the search does find bytes lying in a file, which gives the empty result below
    // its meaning.
    expect(filesWith(folder, keyParts)).toHaveLength(1);
    expect(filesWith(folder, readable)).toEqual([]);

    await page.goto("/staff/live/more");
    await page.getByRole("button", { name: "Sign out", exact: true }).click();
    await expect(page.getByRole("button", { name: "Send code" })).toBeVisible();
    // The last search needs a browser that has stopped, so that no file changes under it.
    await context.close();
    expect(filesWith(folder, [...readable, ...keyParts])).toEqual([]);
  } finally {
    // Matters when a step above failed; closing a closed context does nothing. The folder can go
    // only after the browser has let go of it.
    await context.close();
    rmSync(folder, { recursive: true, force: true });
  }
});

test("no address names a member or says what was typed, and the browser may keep nothing typed about them", async ({ page, trial }) => {
  const addresses: string[] = [];
  // Listening starts before the desk opens, so the addresses of signing in count too. Navigations
  // are heard as well because a change of address within the page makes no request.
  page.on("request", (request) => addresses.push(request.url()));
  page.on("framenavigated", (frame) => addresses.push(frame.url()));
  await openSyncedDesk(page, trial, "owner@tovrek.test");
  const { displayName } = await anActiveMember(trial);
  const button = (name: string) => page.getByRole("button", { name, exact: true });

  await openTab(page, "Members");
  await searchMembers(page, displayName);
  await page.getByRole("button", { name: new RegExp(`^${displayName}, `) }).click();
  await page.getByLabel("New internal note").fill("Sore knee");
  await button("Payment").click();
  await page.getByLabel("Search members on roll by name or number").fill(displayName);
  await page.keyboard.press("Enter");
  await page.getByLabel("Reported amount in INR").fill("4321.50");
  await button("Record pending report").click();
  // The report stops at this question, so the filled form is still on the page for the field check
  // below.
  await expect(page.getByText("Choose the branch that received the money.")).toBeVisible();

  const secrets = [displayName, "Sore knee", "4321.50"];
  // Turns "Asha+Verma" and "Asha%20Verma" both into "Asha Verma". The plus signs go first, so that
  // an encoded plus stays a plus.
  const readable = addresses.map((address) => decodeURIComponent(address.replaceAll("+", " ")));
  expect(readable.length).toBeGreaterThan(20);
  expect(readable.filter((address) => secrets.some((secret) => address.includes(secret)))).toEqual([]);
  const kept = page.locator("input:not([autocomplete=off]), textarea:not([autocomplete=off])");
  // Comparing the labels instead of a count makes a failure name the field.
  expect(await kept.evaluateAll((fields) => fields.map((field) => field.getAttribute("aria-label")))).toEqual([]);
});

/** The half of the key that lies in a file; without it neither a gym's key nor the gym can be opened. */
function readKeyParts(page: Page): Promise<Buffer[]> {
  // The function runs in the page and cannot see this module, so the name goes in as an argument
  // and the bytes come back as plain numbers.
  const reading = page.evaluate(async (name) => {
    const parts: number[][] = [];
    const files = await (await navigator.storage.getDirectory()).getDirectoryHandle(name);
    for await (const file of files.values()) parts.push([...new Uint8Array(await (await (file as FileSystemFileHandle).getFile()).arrayBuffer())]);
    return parts;
  }, KEY_PARTS);
  return reading.then((parts) => parts.map((bytes) => Buffer.from(bytes)));
}

function filesWith(folder: string, texts: readonly Buffer[]): string[] {
  const files = readdirSync(folder, { recursive: true, withFileTypes: true }).filter((entry) => entry.isFile());
  // A wrong or nearly empty folder must not pass as one without matches.
  expect(files.length).toBeGreaterThan(20);
  return files.flatMap(({ parentPath, name }) => {
    const path = join(parentPath, name);
    const content = readIfThere(path);
    return texts.some((text) => content.includes(text)) ? [path] : [];
  });
}

/** A running browser also removes files. */
function readIfThere(path: string): Buffer {
  try {
    return readFileSync(path);
  } catch {
    // Empty content matches none of the texts, so a file that has vanished counts as not holding
    // them.
    return Buffer.alloc(0);
  }
}
