/*
 * Bundles the page script in memory and answers the browser's requests from that bundle. The build
 * runs once and is shared by later calls, while each call opens a new page. Pages of one context
 * have the same origin and so the same storage, which lets them act as tabs of one browser.
 */
import { basename, join } from "node:path";
import type { BrowserContext, Page } from "@playwright/test";
import { build } from "esbuild";
import { PROJECT_ROOT } from "../../scripts/project-root";

/**
 * Browsers treat localhost as a secure context even without TLS, and several storage and crypto
 * interfaces need one.
 */
const ORIGIN = "http://localhost:4720";

let bundled: Promise<Map<string, Buffer>> | undefined;

/** A page that holds only the browser's platform adapters, as `window.platformPage`. Nothing listens: the browser is answered here. */
export async function openPlatformPage(context: BrowserContext): Promise<Page> {
  // Keeps the promise, not its result, so calls that overlap wait for the same build.
  bundled ??= bundle();
  const files = await bundled;
  // Has to be in place before the page navigates, since no server would answer.
  await context.route(`${ORIGIN}/**`, (route) => {
    // Only the last part of the path counts. The root has none, matches no file and gets the HTML
    // below.
    const name = basename(new URL(route.request().url()).pathname);
    const body = files.get(name);
    if (body) return route.fulfill({ body, contentType: name.endsWith(".wasm") ? "application/wasm" : "text/javascript" });
    return route.fulfill({
      body: `<!doctype html><title>Platform</title><body><script type="module" src="/page-script.js"></script>`,
      contentType: "text/html",
    });
  });
  const page = await context.newPage();
  await page.goto(ORIGIN);
  await page.waitForFunction(() => "platformPage" in window);
  return page;
}

async function bundle(): Promise<Map<string, Buffer>> {
  // The ".web" endings come first, so that an import picks the browser's variant of an adapter
  // where there is one.
  const result = await build({
    entryPoints: [join(PROJECT_ROOT, "e2e/platform/page-script.ts")],
    outdir: "/",
    write: false,
    bundle: true,
    splitting: true,
    format: "esm",
    platform: "browser",
    resolveExtensions: [".web.tsx", ".web.ts", ".tsx", ".ts", ".mjs", ".js"],
    alias: { "react-native": "react-native-web" },
    jsx: "automatic",
    define: { "process.env.NODE_ENV": '"production"' },
    assetNames: "[name]",
    publicPath: "/",
    loader: { ".wasm": "file" },
    tsconfig: join(PROJECT_ROOT, "tsconfig.base.json"),
  });
  return new Map(result.outputFiles.map((file) => [basename(file.path), Buffer.from(file.contents)]));
}
