import { writeFileSync } from "node:fs";
import { join } from "node:path";
import type { BrowserContext } from "@playwright/test";
import { buildSync } from "esbuild";
import { PROJECT_ROOT } from "../scripts/project-root";
import { pageWork } from "./page-work";
import { serveFolder } from "./serve-folder";

/** As many as a list of members holds at once. */
const ROWS = 18;
const FRAMES = 100;

const folder = join(PROJECT_ROOT, "build/bench/plain-rows");

const PAGE = `<!doctype html><title>Rows</title>
<style>
  .row { display: flex; align-items: center; gap: 12px; min-height: 72px; padding: 0 16px; border-bottom: 1px solid silver }
  .initial { width: 40px; height: 40px; border-radius: 20px; background: silver }
  .texts { flex: 1 }
</style>
<div id="root"></div>
<script src="/plain-rows-page.js"></script>`;

/** The page's work for eighteen rows that React alone draws: a slower machine takes longer for them, as for all that is held against them. */
export async function drawPlainRows(context: BrowserContext): Promise<number> {
  buildSync({
    entryPoints: [join(PROJECT_ROOT, "bench/plain-rows-page.js")],
    outdir: folder,
    bundle: true,
    minify: true,
    define: { "process.env.NODE_ENV": '"production"' },
  });
  writeFileSync(join(folder, "index.html"), PAGE);
  const served = await serveFolder(folder);
  const page = await context.newPage();
  try {
    await page.goto(served.origin);
    const draw = () => page.evaluate(`drawRows({ rows: ${ROWS}, frames: ${FRAMES} })`);
    // The first ones also compile the script.
    await draw();
    return (await pageWork(page, draw)) / FRAMES;
  } finally {
    await page.close();
    served.close();
  }
}
