import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium, type Page, type Response } from "@playwright/test";
import { type RunningServer, startServer } from "@/server/start-server";
import { openSession } from "../../e2e/sign-in";
import { findBrowser } from "../../scripts/find-browser";
import { ensureWebBuild } from "../../scripts/web-build";
import type { BenchRow } from "../row";

const PATIENCE_MS = 600_000;

let server: RunningServer;
let gymId: string;

const aLargeGym: Pick<BenchRow, "prepare" | "finish"> = {
  prepare: async () => {
    server = await startServer({ port: 0, dataFile: ":memory:", controls: true, members: 10_000, webRoot: ensureWebBuild(), announce: () => {} });
    gymId = (await firstOf("gyms")).id;
  },
  finish: async () => server.close(),
};

/** The screen in front must not hold up the first copy of a gym, nor ask for its own facts with each page. */
export const rows: BenchRow[] = [
  {
    ...aLargeGym,
    name: "first-sync",
    compares: "the first sync of 10,000 members with Today in front, against a screen that reads nothing of the copy",
    unit: "ms",
    limit: 1.15,
    rounds: 3,
    ours: async () => ({ value: (await fillPhone("/staff/live")).ms }),
    reference: async () => ({ value: (await fillPhone("/staff/live/needs-attention")).ms }),
  },
  {
    ...aLargeGym,
    name: "record-in-first-sync",
    compares: "what is asked for during the first sync of 10,000 members with a member's record in front, against Today",
    unit: "requests",
    limit: 1.1,
    rounds: 1,
    ours: async () => ({ value: (await fillPhone(`/staff/live/members/${(await firstOf("members")).id}`)).requests }),
    reference: async () => ({ value: (await fillPhone("/staff/live")).requests }),
  },
];

async function firstOf(kind: string): Promise<{ id: string }> {
  const [first] = await (await fetch(`${server.origin}/trial/records?kind=${kind}`)).json();
  return first;
}

type Filling = {
  /** From the next page's answer to the last one's. */
  ms: number;
  /** Of the screen and the sync together, until nothing more is asked for. */
  requests: number;
};

/** The first sync of a new phone that Today has begun to fill. */
async function fillPhone(path: string): Promise<Filling> {
  // An ordinary new context is a private window, which stores more slowly.
  const profile = mkdtempSync(join(tmpdir(), "bench-first-sync-"));
  const phone = await chromium.launchPersistentContext(profile, { executablePath: await findBrowser(), viewport: { width: 360, height: 640 } });
  try {
    await openSession(phone.request, server.origin, "reception@tovrek.test");
    const page = await phone.newPage();
    await page.goto(`${server.origin}/staff/live`);
    // Other screens sync a gym only once this phone holds some of it.
    for (const _page of [1, 2]) await page.waitForResponse(isPull, { timeout: PATIENCE_MS });
    let requests = 0;
    page.on("request", (request) => {
      if (request.url().includes("/api/")) requests += 1;
    });
    const restOfPages = timePages(page);
    await page.goto(`${server.origin}${path}?businessId=${gymId}`);
    const ms = await restOfPages;
    await page.waitForLoadState("networkidle");
    return { ms, requests };
  } finally {
    await phone.close();
    rmSync(profile, { recursive: true, force: true });
  }
}

const isPull = (response: Response) => response.url().includes("/staffSync/pull");

function timePages(page: Page): Promise<number> {
  let firstAt = 0;
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error("The first sync did not end.")), PATIENCE_MS);
    page.on("response", async (response) => {
      if (!isPull(response)) return;
      firstAt ||= performance.now();
      const answer = await response.json().catch(() => null);
      if (answer?.json.hasMore !== false) return;
      clearTimeout(timer);
      resolve(performance.now() - firstAt);
    });
  });
}
