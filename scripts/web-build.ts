/*
 * Exports the browser bundle with Expo into a folder below dist, and skips that work while a
 * stored fingerprint still matches. The fingerprint is a hash over the gallery switch, the public
 * environment variables, and the path and content of each listed source. It lies in a stamp file
 * beside the folder, which is removed before a build and written after a good one, so a failed
 * build is tried again at the next call.
 */
import { spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { PROJECT_ROOT } from "./project-root";

/** Everything that can change the browser bundle. */
const SOURCES = ["app", "features", "ui", "auth", "data", "api", "contracts", "platform", "assets", "public", "index.ts"];
const CONFIGURATION = [
  "app.config.ts",
  "babel.config.js",
  "metro.config.js",
  "scripts/join-small-parts.js",
  "scripts/lean-packages.js",
  "tsconfig.json",
  "tsconfig.base.json",
  "package-lock.json",
];

type WebBuildOptions = {
  /** Includes the pages that only developers need. */
  withGallery?: boolean;
  /**
   * Names the folder and its stamp, so that builds under different names don't replace each other.
   */
  outputName?: string;
};

/** Gives the folder of the browser bundle, built anew only when one of its sources has changed. */
export function ensureWebBuild({ withGallery = false, outputName = "web" }: WebBuildOptions = {}): string {
  const folder = join(PROJECT_ROOT, "dist", outputName);
  const stamp = join(PROJECT_ROOT, "dist", `${outputName}.sources`);
  // Taken before the build: a source edited while it runs no longer matches the stamp, and the
  // next call builds again.
  const sources = fingerprintOfSources(withGallery);
  if (existsSync(join(folder, "index.html")) && existsSync(stamp) && readFileSync(stamp, "utf8") === sources) return folder;

  console.log("Building the application for the browser, which takes a minute or two the first time…");
  rmSync(stamp, { force: true });
  const started = Date.now();
  const result = spawnSync("npx", ["expo", "export", "--platform", "web", "--output-dir", folder], {
    cwd: PROJECT_ROOT,
    encoding: "utf8",
    env: { ...process.env, CI: "1", EXPO_OFFLINE: "1", EXPO_NO_TELEMETRY: "1", EXPO_PUBLIC_KIT_GALLERY: withGallery ? "1" : "" },
  });
  if (result.status !== 0) {
    throw new Error(`The browser bundle could not be built.\n${result.stdout}\n${result.stderr}`);
  }
  writeFileSync(stamp, sources);
  console.log(`Built in ${Math.round((Date.now() - started) / 1000)} s.`);
  return folder;
}

function fingerprintOfSources(withGallery: boolean): string {
  const hash = createHash("sha256").update(String(withGallery));
  // Expo writes these variables into the bundle, so a new value needs a new build.
  for (const [name, value] of Object.entries(process.env)) if (name.startsWith("EXPO_PUBLIC_")) hash.update(`${name}=${value}\n`);
  for (const path of [...SOURCES, ...CONFIGURATION].flatMap(filesBelow)) hash.update(path).update(readFileSync(join(PROJECT_ROOT, path)));
  return hash.digest("hex");
}

function filesBelow(path: string): string[] {
  const full = join(PROJECT_ROOT, path);
  if (!existsSync(full)) return [];
  if (!statSync(full).isDirectory()) return [path];
  // Sorted, because another order of the same files would give another hash.
  return readdirSync(full)
    .sort()
    .filter((name) => !/\.test\.tsx?$/.test(name))
    .flatMap((name) => filesBelow(join(path, name)));
}
