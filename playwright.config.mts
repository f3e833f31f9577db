import { defineConfig } from "@playwright/test";
import { findBrowser } from "./scripts/find-browser";

const executablePath = await findBrowser();

/** Each worker starts a local server of its own (see e2e/journey.ts), so journeys never meet each other's records. */
export default defineConfig({
  testDir: "e2e",
  globalSetup: "./e2e/build-application.ts",
  fullyParallel: true,
  forbidOnly: Boolean(process.env.CI),
  workers: 4,
  // Ample, for a slow and busy machine: a journey ends as soon as it sees what it waits for.
  timeout: 180_000,
  expect: { timeout: 30_000 },
  outputDir: "build/journeys",
  reporter: process.env.PLAYWRIGHT_JSON_OUTPUT_FILE ? [["list"], ["json"]] : [["list"]],
  use: {
    viewport: { width: 360, height: 640 },
    isMobile: true,
    hasTouch: true,
    locale: "en-IN",
    timezoneId: "Asia/Kolkata",
    screenshot: "only-on-failure",
    launchOptions: { executablePath, args: ["--disable-quic", "--disable-background-networking"] },
  },
});
