import { type ChildProcess, spawn } from "node:child_process";
import { join } from "node:path";
import { PROJECT_ROOT } from "./project-root";

const PRELOADED = ["tsx", join(PROJECT_ROOT, "scripts/move-server-date.ts")].flatMap((module) => ["--import", module]);

/** The local server in a process of its own, with its trial controls and a gym that stands still and is gone afterwards. It takes a free port by itself, so that no two ever share one. */
export async function spawnGymServer(webRoot = ""): Promise<{ origin: string; child: ChildProcess }> {
  const args = [...PRELOADED, join(PROJECT_ROOT, "scripts/start.ts"), "--port", "0", "--data", ":memory:", "--controls", "--still", "--web", webRoot];
  const child = spawn(process.execPath, args, { cwd: PROJECT_ROOT, stdio: ["ignore", "pipe", "inherit", "ipc"] });
  const origin = await new Promise<string>((resolve, reject) => {
    let printed = "";
    child.once("exit", (code) => reject(new Error(`The local server ended with ${code}.`)));
    child.stdout!.on("data", (text) => {
      printed += text;
      const [found] = printed.match(/http:\/\/localhost:\d+/) ?? [];
      if (found) resolve(found);
    });
  });
  return { origin, child };
}
