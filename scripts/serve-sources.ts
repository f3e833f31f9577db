import { spawn } from "node:child_process";
import { setTimeout as wait } from "node:timers/promises";
import { PROJECT_ROOT } from "./project-root";

const SETTINGS = {
  // Set, it would keep Expo from watching the files.
  CI: "",
  EXPO_OFFLINE: "1",
  EXPO_NO_TELEMETRY: "1",
  // Fetches no tools from the internet, and tells nobody in the network of itself.
  EXPO_UNSTABLE_HEADLESS: "1",
  EXPO_PUBLIC_KIT_GALLERY: "1",
};

/**
 * Expo's development server, in which every edit shows at once, with the gallery of the kit. It hands on what pages ask of the service
 * (`hand-on-to-service.js`), and ends together with this process.
 */
export async function serveSources(port: number, service: string): Promise<string> {
  console.log("Preparing the application, which takes up to a minute the first time…");
  const command = [require.resolve("expo/bin/cli"), "start", "--localhost", "--port", String(port)];
  const env = { ...process.env, ...SETTINGS, LOCAL_SERVICE: service };
  // On a terminal of its own it would ask questions and listen to keys.
  const child = spawn(process.execPath, command, { cwd: PROJECT_ROOT, env, stdio: ["ignore", "pipe", "inherit", "ipc"] });
  child.stdout!.pipe(process.stdout);
  child.once("exit", (code) => process.exit(code ?? 1));

  const origin = `http://localhost:${port}`;
  // Builds what the first page would wait for. A mistake in the code shows there.
  const [, script] = (await readPage(origin)).match(/src="([^"]+)" defer/) ?? [];
  if (script) await (await fetch(origin + script)).arrayBuffer();
  return origin;
}

async function readPage(address: string): Promise<string> {
  const page = await fetch(address).catch(() => null);
  return page ? page.text() : wait(200).then(() => readPage(address));
}
