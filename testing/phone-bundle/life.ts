import { request } from "node:http";
import nodeProcess from "node:process";
import { loadYoga } from "yoga-layout/load";
import { isAsking } from "./network";
import { startPhone } from "./phone";
import { countDrawings, lostWords, press, readScreen, takeLayoutEngine, type } from "./screen";

/**
 * One life of the application on a phone, from its start to its end, in a process of its own. Its storage is handed on to the
 * next life. The process ends with 0 only when all went as it should and nothing was reported that would be an error on a phone.
 */
const [platform, bundle, folder, origin, life, ...paths] = nodeProcess.argv.slice(2) as ["android" | "ios", string, string, string, string, ...string[]];
nodeProcess.exitCode = 1;

const PATIENCE_MS = 30_000;
/** A screen that draws nothing new for so long has all its answers. */
const COMPLETE_MS = 150;
const STEP_MS = 5;
/** No answer is waited for when only the window has changed. */
const SETTLED_MS = 40;

const { setTimeout } = globalThis;
const failures: string[] = [];
const server = { origin, isConnected: () => life !== "offline" };
let phone: ReturnType<typeof startPhone>;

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

/** From the smallest room for words to the usual one, in which the next screen opens. */
const WINDOWS = [
  { fontScale: 2, width: 360 },
  { fontScale: 2, width: 320 },
  { fontScale: 1.3, width: 360 },
  { fontScale: 1, width: 320 },
  { fontScale: 1, width: 360 },
];

const lost = new Set<string>();

async function opens(path: string): Promise<void> {
  const before = countDrawings();
  phone.openLink(`tovrek:/${path}`);
  await until(`A screen for ${path}`, () => countDrawings() > before);
  await drawn(COMPLETE_MS);
  if (readScreen().includes("Unmatched Route")) throw new Error(`There is no screen for ${path}.`);
  // Its button comes with the first letter.
  await type("Search members", "Isha");
  for (const change of WINDOWS) {
    phone.change(change);
    await drawn(SETTLED_MS);
    for (const { text, problem } of lostWords()) {
      // The screens below this one are still there.
      if (!lost.has(text)) failures.push(`${path}, ${change.width} wide, texts at ${change.fontScale * 100} %: "${text}" ${problem}`);
      lost.add(text);
    }
  }
}

/** In short steps: on a busy machine one long pause could end before what is due within it. */
async function drawn(stillMs: number): Promise<void> {
  let before = -1;
  for (let still = 0; still < stillMs; still += STEP_MS) {
    await pause(STEP_MS);
    if (before !== countDrawings() || isAsking()) still = 0;
    before = countDrawings();
  }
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

loadYoga()
  .then((yoga) => {
    takeLayoutEngine(yoga);
    phone = startPhone({ platform, bundle, folder, server, onFailure: (failure) => failures.push(failure) });
    return lives[life]!();
  })
  .catch((failure) => failures.push(failure.stack))
  .finally(() => {
    for (const failure of new Set(failures)) nodeProcess.stderr.write(`${platform}, ${life}: ${failure.slice(0, 3000)}\n`);
    nodeProcess.exit(failures.length ? 1 : 0);
  });
