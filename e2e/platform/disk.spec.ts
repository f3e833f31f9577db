import { mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium } from "@playwright/test";
import { findBrowser } from "../../scripts/find-browser";
import { openSyncedDesk, type StoredMember } from "../front-desk/desk";
import { expect, test } from "../journey";

test("no file of the browser holds a member's name or number in readable form", async ({ trial }) => {
  const folder = mkdtempSync(join(tmpdir(), "tovrek-browser-"));
  const context = await chromium.launchPersistentContext(folder, { executablePath: await findBrowser(), baseURL: trial.origin });
  try {
    const page = await context.newPage();
    const { gymId } = await openSyncedDesk(page, trial);
    await page.goto(`/staff/live/members?businessId=${gymId}`);
    await expect(page.getByText(/shown/)).toBeVisible();
    await context.close();

    const members = (await trial.get<(StoredMember & { phone: string | null })[]>("records?kind=members")).slice(0, 20);
    const readable = members
      .flatMap(({ displayName, phone }) => [displayName, phone ?? displayName])
      .flatMap((text) => [Buffer.from(text), Buffer.from(text, "utf16le")]);
    const files = readdirSync(folder, { recursive: true, withFileTypes: true }).filter((entry) => entry.isFile());
    const telling = files.filter(({ parentPath, name }) => {
      const content = readFileSync(join(parentPath, name));
      return readable.some((text) => content.includes(text));
    });
    expect(files.length).toBeGreaterThan(20);
    expect(telling.map(({ parentPath, name }) => join(parentPath, name))).toEqual([]);
  } finally {
    await context.close();
    rmSync(folder, { recursive: true, force: true });
  }
});
