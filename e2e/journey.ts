import type { ChildProcess } from "node:child_process";
import { join } from "node:path";
import { test as base } from "@playwright/test";
import { PROJECT_ROOT } from "../scripts/project-root";
import { spawnGymServer } from "../scripts/spawn-gym-server";
import { lookAnew } from "./look-anew";
import { movePages, startAtMoment } from "./moment";

export { expect } from "@playwright/test";

export type Trial = {
  origin: string;
  /** POST to one of the server's trial controls. */
  post: (control: string, body?: unknown) => Promise<unknown>;
  /** GET from one of the server's trial controls. */
  get: <Answer>(control: string) => Promise<Answer>;
};

export const WEB_BUILD = join(PROJECT_ROOT, "dist/web-with-gallery");

/** A journey has a local server of its own worker. Each one begins at the same moment, with the sample gym made anew. */
export const test = base.extend<
  { trial: Trial; withinDay: boolean },
  { server: { origin: string; child: ChildProcess }; webRoot: string; patience: undefined }
>({
  /** The folder of the application's build; a journey about new builds has one of its own. */
  webRoot: [WEB_BUILD, { scope: "worker", option: true }],
  server: [
    async ({ webRoot }, use) => {
      const { origin, child } = await spawnGymServer(webRoot);
      await use({ origin, child });
      child.kill();
    },
    { scope: "worker" },
  ],
  patience: [
    async ({ browser }, use) => {
      movePages(browser);
      const page = await browser.newPage();
      lookAnew(page);
      await page.close();
      await use(undefined);
    },
    { scope: "worker", auto: true },
  ],
  baseURL: async ({ server }, use) => use(server.origin),
  /** For journeys that speak of today: midnight does not come while they last. */
  withinDay: [false, { option: true }],
  trial: [
    async ({ server, withinDay }, use) => {
      await startAtMoment(server.child, { withinDay });
      const trial = trialOf(server.origin);
      await trial.post("reset", { members: 300 });
      await use(trial);
    },
    { auto: true },
  ],
});

function trialOf(origin: string): Trial {
  const read = async (response: Response) => {
    if (!response.ok) throw new Error(`${response.url} answered ${response.status}: ${await response.text()}`);
    const text = await response.text();
    return text ? JSON.parse(text) : null;
  };
  return {
    origin,
    post: async (control, body = {}) =>
      read(await fetch(`${origin}/trial/${control}`, { method: "POST", headers: { "content-type": "application/json" }, body: JSON.stringify(body) })),
    get: async (control) => {
      // A connection that a journey's own fault has cut may leave a read without an end.
      const ask = () => fetch(`${origin}/trial/${control}`, { signal: AbortSignal.timeout(20_000) });
      return read(await ask().catch(ask));
    },
  };
}
