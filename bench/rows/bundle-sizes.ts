/*
 * Measures two sizes of the application against those of an empty one: the scripts a browser loads
 * for the first screen, and the Android byte code. The bundles are built in the prepare steps,
 * which leave their folders in the variables of this module, so prepare has to come before either
 * side is measured. The web size is taken from a running browser, the Android size from the files
 * on disk.
 */
import { readdirSync, statSync } from "node:fs";
import { join } from "node:path";
import { gzipSync } from "node:zlib";
import { chromium } from "@playwright/test";
import { findBrowser } from "../../scripts/find-browser";
import { PROJECT_ROOT } from "../../scripts/project-root";
import { ensureWebBuild } from "../../scripts/web-build";
import { buildEmptyApplication, exportBundle } from "../empty-application";
import type { BenchRow } from "../row";
import { serveFolder } from "../serve-folder";

const PATIENCE_MS = 120_000;
/**
 * The count of scripts must stay the same for this long: if it goes from 3 to 5 during one wait,
 * another wait follows, and at 5 again the loop ends.
 */
const STILL_MS = 1000;

let ourWeb = "";
let emptyWeb = "";
let ourAndroid = "";
let emptyAndroid = "";

const firstScreen: BenchRow = {
  name: "first-screen-script",
  compares: "script that the first screen needs, gzip, against an empty application",
  unit: "bytes",
  limit: 1.6,
  rounds: 1,
  prepare: async () => {
    ourWeb = ensureWebBuild();
    emptyWeb = buildEmptyApplication("web");
  },
  ours: async () => ({ value: await firstScreenBytes(ourWeb) }),
  reference: async () => ({ value: await firstScreenBytes(emptyWeb) }),
};

const byteCode: BenchRow = {
  name: "android-byte-code",
  compares: "Android byte code against an empty application",
  unit: "bytes",
  limit: 2.5,
  rounds: 1,
  prepare: async () => {
    ourAndroid = join(PROJECT_ROOT, "build/bench/android");
    exportBundle(PROJECT_ROOT, "android", ourAndroid);
    emptyAndroid = buildEmptyApplication("android");
  },
  ours: async () => ({ value: byteCodeBytes(ourAndroid) }),
  reference: async () => ({ value: byteCodeBytes(emptyAndroid) }),
};

export const rows = [firstScreen, byteCode];

/** Every script that a browser asks for until the first screen stands still. */
async function firstScreenBytes(folder: string): Promise<number> {
  const served = await serveFolder(folder);
  const browser = await chromium.launch({ executablePath: await findBrowser() });
  try {
    const page = await browser.newPage();
    const sizes: Promise<number>[] = [];
    // Listening starts before the page is opened, so that its first script is counted as well. The
    // size is computed here, from the body as the browser gives it, so both sides are packed alike
    // whatever the server does.
    page.on("response", (response) => {
      if (response.request().resourceType() === "script") sizes.push(response.body().then((body) => gzipSync(body).length));
    });
    await page.goto(served.origin);
    await page.locator("#root", { hasText: /\S/ }).waitFor({ timeout: PATIENCE_MS });
    // A busy machine takes its time between two scripts.
    for (let seen = 0; seen < sizes.length; await page.waitForTimeout(STILL_MS)) seen = sizes.length;
    // The bodies are awaited while the browser is still open, because it has to hand them over.
    return (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0);
  } finally {
    await browser.close();
    served.close();
  }
}

function byteCodeBytes(folder: string): number {
  const scripts = join(folder, "_expo/static/js/android");
  // Files without the ending of Hermes byte code add 0, and folders below this one are not
  // searched.
  return readdirSync(scripts).reduce((sum, name) => sum + (name.endsWith(".hbc") ? statSync(join(scripts, name)).size : 0), 0);
}
