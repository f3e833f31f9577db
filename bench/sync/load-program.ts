/*
 * Bundles the sync program and starts it either in a Node process of its own or in a browser page.
 * Both come back as the same kind of place, so a caller can ask for a piece of work by name
 * without knowing where it runs. Only the name goes in and only the finished sample comes out; the
 * clock is read inside the place, so the way there and back is not counted. The caller must close
 * the place, which ends the process or the browser.
 */
import { fork } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium } from "@playwright/test";
import { type BuildOptions, buildSync } from "esbuild";
import { findBrowser } from "../../scripts/find-browser";
import { PROJECT_ROOT } from "../../scripts/project-root";
import type { Sample } from "../row";
import { serveFolder } from "../serve-folder";
import type { SyncProgram } from "./sync-program";

/** One place where the sync runs. */
export type SyncPlace = { run: (work: keyof SyncProgram) => Promise<Sample>; close: () => void | Promise<void> };

export async function startInNode(): Promise<SyncPlace> {
  const outfile = join(PROJECT_ROOT, "build/bench/sync/node.cjs");
  // The order of the extensions picks the Node variant of a module where there is one, then the
  // web variant. Packages stay out of the bundle and are required at run time.
  bundle({
    outfile,
    platform: "node",
    format: "cjs",
    packages: "external",
    resolveExtensions: [".node.ts", ".web.ts", ".ts"],
  });
  // The bundle is required at each message, but Node keeps the loaded module, so the program's
  // state lasts from one work to the next.
  const starter = join(PROJECT_ROOT, "build/bench/sync/answer.cjs");
  writeFileSync(starter, 'process.on("message", async (work) => process.send(await require("./node.cjs").syncProgram[work]()));');
  // A process of its own: the runner of the measurements rewrites each script that it loads, which slows some more than others.
  const child = fork(starter, { execArgv: ["--expose-gc"] });
  // Raced against each answer, so that a process that dies gives an error instead of a wait
  // without end.
  const ended = once(child, "exit").then(() => null);
  return {
    // Takes the next message as its answer, whatever work that came from, so one run must end
    // before another begins.
    async run(work) {
      child.send(work);
      const answer = await Promise.race([once(child, "message"), ended]);
      if (!answer) throw new Error(`The process ended while it ran ${work}.`);
      return answer[0];
    },
    close: () => void child.kill(),
  };
}

export async function startInBrowser(): Promise<SyncPlace> {
  const folder = join(PROJECT_ROOT, "build/bench/sync/browser");
  // Splitting needs the esm format in esbuild. The .wasm files are written beside the scripts and
  // addressed from the root, where the folder is served.
  bundle({
    outdir: folder,
    platform: "browser",
    format: "esm",
    splitting: true,
    resolveExtensions: [".web.tsx", ".web.ts", ".tsx", ".ts", ".mjs", ".js"],
    define: { "process.env": "{}" },
    loader: { ".wasm": "file" },
    publicPath: "/",
  });
  writeFileSync(join(folder, "index.html"), '<!doctype html><title>Sync</title><script type="module" src="/sync-program.js"></script>');
  const served = await serveFolder(folder);
  // An ordinary new context is a private window, where writes take nine times as long.
  const profile = mkdtempSync(join(tmpdir(), "bench-sync-"));
  const browser = await chromium.launchPersistentContext(profile, { executablePath: await findBrowser() });
  const page = await browser.newPage();
  await page.goto(served.origin);
  // The program puts itself on globalThis as its last step, so finding it there means that the
  // whole module has run.
  await page.waitForFunction(() => "syncProgram" in globalThis);
  return {
    run: (work) => page.evaluate((name) => (globalThis as unknown as { syncProgram: SyncProgram }).syncProgram[name](), work),
    // The browser goes first, because until it has closed it still uses the server and the profile
    // folder.
    async close() {
      await browser.close();
      served.close();
      rmSync(profile, { recursive: true, force: true });
    },
  };
}

/**
 * The caller's options are spread last, so they win over the shared ones.
 */
function bundle(options: BuildOptions): void {
  buildSync({
    entryPoints: [join(PROJECT_ROOT, "bench/sync/sync-program.ts")],
    bundle: true,
    alias: { "react-native": "react-native-web", "expo-constants": join(PROJECT_ROOT, "bench/sync/no-constants.ts") },
    tsconfig: join(PROJECT_ROOT, "tsconfig.base.json"),
    ...options,
  });
}
