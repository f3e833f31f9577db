import { request } from "node:http";
import nodeProcess from "node:process";
import { startPhone } from "./phone";
import { countDrawings, press, readScreen, type } from "./screen";

/**
 * One life of the application on a phone, from its start to its end, in a process of its own. Its storage is handed on to the
 * next life. The process ends with 0 only when all went as it should and nothing was reported that would be an error on a phone.
 */
const [platform, bundle, folder, origin, life, ...paths] = nodeProcess.argv.slice(2) as ["android" | "ios", string, string, string, string, ...string[]];
nodeProcess.exitCode = 1;

const PATIENCE_MS = 30_000;
/** A screen that draws nothing new for so long is complete. */
const STILL_MS = 150;

const { setTimeout } = globalThis;
const failures: string[] = [];
const server = { origin, isConnected: () => life !== "offline" };
const phone = startPhone({ platform, bundle, folder, server, onFailure: (failure) => failures.push(failure) });

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

async function until(what: string, is: () => unknown): Promise<void> {
  for (let waited = 0; !(await is()); waited += 25) {
    if (waited > PATIENCE_MS) throw new Error(`${what} never came. The screen says:\n${readScreen()}`);
    await pause(25);
  }
}

const shows = (text: string) => until(`The text "${text}"`, () => readScreen().includes(text));
const presses = (name: string | RegExp) => until(`The control "${name}"`, () => press(name));
const types = (name: string | RegExp, text: string) => until(`The field "${name}"`, () => type(name, text));

const lives: Record<string, () => Promise<void>> = {
  async "signs in and opens every screen"() {
    phone.show();
    await presses("Get started");
    await types(/^Work email/, "owner@tovrek.test");
    await presses("Send code");
    await types(/^Six-digit code/, "");
    await types(/^Six-digit code/, JSON.parse(await ask("code?email=owner@tovrek.test")).code);
    await presses("Verify code");
    await presses(/^I have read and accept/);
    await presses("Accept and continue");
    await shows("Last synced just now");
    for (const path of paths) await opens(path);
  },

  async offline() {
    phone.show();
    await presses("Find a member");
    await presses(/, 0001, /);
    await presses("Check in");
    await shows("Live check-in");
    await presses("Marine Drive");
    await presses("Record live check-in");
    await shows("Saved on this phone");
  },

  /** The system starts the application for the task alone and shows nothing of it. */
  async "syncs in the background"() {
    const before = await countPulls();
    const result = await phone.runTask("tovrek-staff-sync");
    if (result !== SUCCESS) throw new Error(`The background task ended with ${result}.`);
    if ((await countPulls()) === before) throw new Error("The background task did not ask the server for anything.");
  },

  async "signs out"() {
    phone.show();
    await shows("Last synced just now");
    await opens("/staff/live/more");
    await presses("Sign out");
    await shows("Send code");
  },
};

/** What the package calls a task that did its work. */
const SUCCESS = 1;

async function countPulls(): Promise<number> {
  return (JSON.parse(await ask("calls")) as { path: string }[]).filter(({ path }) => path === "staffSync.pull").length;
}

async function opens(path: string): Promise<void> {
  const before = countDrawings();
  phone.openLink(`tovrek:/${path}`);
  await until(`A screen for ${path}`, () => countDrawings() > before);
  for (let drawn = -1; drawn !== countDrawings(); await pause(STILL_MS)) drawn = countDrawings();
  if (readScreen().includes("Unmatched Route")) throw new Error(`There is no screen for ${path}.`);
}

function ask(path: string): Promise<string> {
  return new Promise((resolve, reject) => {
    const asking = request(`${origin}/trial/${path}`, (answer) => {
      let text = "";
      answer.on("data", (part) => {
        text += part;
      });
      answer.on("end", () => resolve(text));
    });
    asking.on("error", reject);
    asking.end();
  });
}

lives[life]!()
  .catch((failure) => failures.push(failure.stack))
  .finally(() => {
    for (const failure of new Set(failures)) nodeProcess.stderr.write(`${platform}, ${life}: ${failure.slice(0, 3000)}\n`);
    nodeProcess.exit(failures.length ? 1 : 0);
  });
