import { mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium, type Page } from "@playwright/test";
import { findBrowser } from "../../scripts/find-browser";
import { openSyncedDesk, type StoredMember } from "../front-desk/desk";
import { expect, test } from "../journey";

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
    const readable = members
      .flatMap(({ displayName, phone }) => [displayName, phone ?? displayName])
      .flatMap((text) => [Buffer.from(text), Buffer.from(text, "utf16le")]);
    const keyParts = await readKeyParts(page);
    expect(keyParts.map(({ length }) => length)).toEqual([32]);
    expect(filesWith(folder, keyParts)).toHaveLength(1);
    expect(filesWith(folder, readable)).toEqual([]);

    await page.goto("/staff/live/more");
    await page.getByRole("button", { name: "Sign out", exact: true }).click();
    await expect(page.getByRole("button", { name: "Send code" })).toBeVisible();
    await context.close();
    expect(filesWith(folder, [...readable, ...keyParts])).toEqual([]);
  } finally {
    await context.close();
    rmSync(folder, { recursive: true, force: true });
  }
});

/** The half of the key that lies in a file; without it neither a gym's key nor the gym can be opened. */
function readKeyParts(page: Page): Promise<Buffer[]> {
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
    return Buffer.alloc(0);
  }
}
