import { request } from "node:http";
import nodeProcess from "node:process";
import { loadYoga } from "yoga-layout/load";
import { startPhone } from "./phone";
import { press, readScreen, takeLayoutEngine, type } from "./screen";
import { hasSpoken, listen } from "./speech";
import { createWalk, until } from "./walk";

/**
 * One life of the application on a phone, from its start to its end, in a process of its own. Its storage is handed on to the
 * next life. The process ends with 0 only when all went as it should and nothing was reported that would be an error on a phone.
 */
const [platform, bundle, folder, origin, life, ...paths] = nodeProcess.argv.slice(2) as ["android" | "ios", string, string, string, string, ...string[]];
nodeProcess.exitCode = 1;

const failures: string[] = [];
let isConnected = life !== "offline";
const server = { origin, isConnected: () => isConnected };
let phone: ReturnType<typeof startPhone>;
let walk: ReturnType<typeof createWalk>;

const shows = (text: string) => until(`The text "${text}"`, () => readScreen().includes(text));
const hears = (text: string) => until(`The speech "${text}"`, () => hasSpoken(text));
const presses = (name: string | RegExp) => until(`The control "${name}"`, () => press(name));
const types = (name: string | RegExp, text: string) => until(`The field "${name}"`, () => type(name, text));

const lives: Record<string, () => Promise<void>> = {
  async "signs in and presses everything"() {
    phone.show();
    await presses("Get started");
    await types(/^Work email/, "owner@tovrek.test");
    await presses("Send code");
    await types(/^Six-digit code/, "");
    const { code } = JSON.parse(await ask("code?email=owner@tovrek.test"));
    await types(/^Six-digit code/, `${code.slice(0, 5)}${(Number(code[5]) + 1) % 10}`);
    await presses("Verify code");
    await hears("That code is not valid");
    await types(/^Six-digit code/, code);
    await presses("Verify code");
    await presses(/^I have read and accept/);
    await presses("Accept and continue");
    await shows("Last synced just now");
    for (const path of paths) await walk.visits(path);
    // Both stand deep within a screen, so whoever has come there has pressed the others too.
    if (!walk.hasPressed("Share CSV") && !walk.hasPressed("Archive")) throw new Error("Not all was pressed.");
  },

  async "gets no answer to a save"() {
    phone.show();
    await presses("Members");
    await presses(/, 0001, /);
    await presses("Edit");
    await types("Name", "Kabir P");
    isConnected = false;
    await presses("Save changes");
    await hears("May have been saved");
    await walk.readsTyping("A save without an answer");
  },

  async offline() {
    phone.show();
    await presses("Find a member");
    await presses(/, 0001, /);
    await presses("Check in");
    await shows("Live check-in");
    await presses("Marine Drive");
    await presses("Record live check-in");
    await hears("Saved on this phone");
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
    await walk.goes("/staff/live/more");
    await presses("Sign out");
    await shows("Send code");
  },
};

/** What the package calls a task that did its work. */
const SUCCESS = 1;

async function countPulls(): Promise<number> {
  return (JSON.parse(await ask("calls")) as { path: string }[]).filter(({ path }) => path === "staffSync.pull").length;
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
    listen(platform, (failure) => failures.push(failure));
    walk = createWalk(phone, (failure) => failures.push(failure));
    return lives[life]!();
  })
  .catch((failure) => failures.push(failure.stack))
  .finally(() => {
    for (const failure of new Set(failures)) nodeProcess.stderr.write(`${platform}, ${life}: ${failure.slice(0, 3000)}\n`);
    nodeProcess.exit(failures.length ? 1 : 0);
  });
