import { type ChildProcess, spawn } from "node:child_process";
import { join } from "node:path";
import { test as base } from "@playwright/test";
import { PROJECT_ROOT } from "../scripts/project-root";

export { expect } from "@playwright/test";

export type Trial = {
  origin: string;
  /** POST to one of the server's trial controls. */
  post: (control: string, body?: unknown) => Promise<unknown>;
  /** GET from one of the server's trial controls. */
  get: <Answer>(control: string) => Promise<Answer>;
};

export const WEB_BUILD = join(PROJECT_ROOT, "dist/web-with-gallery");

/** A journey has a local server of its own worker, with its sample gym made anew before each journey. */
export const test = base.extend<{ trial: Trial }, { server: { origin: string }; webRoot: string }>({
  /** The folder of the application's build; a journey about new builds has one of its own. */
  webRoot: [WEB_BUILD, { scope: "worker", option: true }],
  server: [
    async ({ webRoot }, use, worker) => {
      // Another first port lets two runs share a machine.
      const port = Number(process.env.JOURNEY_PORT ?? 4900) + worker.parallelIndex;
      const child = await startServer(port, webRoot);
      await use({ origin: `http://localhost:${port}` });
      child.kill();
    },
    { scope: "worker" },
  ],
  baseURL: async ({ server }, use) => use(server.origin),
  trial: [
    async ({ server }, use) => {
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
    get: async (control) => read(await fetch(`${origin}/trial/${control}`)),
  };
}

async function startServer(port: number, webRoot: string): Promise<ChildProcess> {
  const child = spawn(
    process.execPath,
    ["--import", "tsx", join(PROJECT_ROOT, "server/main.ts"), "--port", String(port), "--data", ":memory:", "--controls", "--web", webRoot],
    { cwd: PROJECT_ROOT, stdio: ["ignore", "ignore", "inherit"] },
  );
  for (let attempt = 0; attempt < 200; attempt += 1) {
    if (child.exitCode !== null) throw new Error(`The local server ended with ${child.exitCode}.`);
    try {
      await fetch(`http://localhost:${port}/`);
      return child;
    } catch {
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
  }
  throw new Error("The local server did not start.");
}
