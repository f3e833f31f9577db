import { execFileSync } from "node:child_process";

/** The Chromium of the setting CHROMIUM_PATH, else one on PATH, else the one that a package carries. */
export async function findBrowser(): Promise<string> {
  if (process.env.CHROMIUM_PATH) return process.env.CHROMIUM_PATH;
  for (const name of ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable"]) {
    try {
      return execFileSync("which", [name], { encoding: "utf8", stdio: ["ignore", "pipe", "ignore"] }).trim();
    } catch {
      // Not on this machine; the next name may be.
    }
  }
  const { default: carried } = await import("@sparticuz/chromium");
  return carried.executablePath();
}
