/*
 * Turns this process into a phone and runs the application's bundle in it. startPhone first
 * gathers the native modules, then hands them with timers and engine globals to enterPhoneEngine,
 * and only then runs the code, which looks for all of these as it loads. The returned functions
 * play the system and the user: they call modules that the bundle has registered, or send events
 * through them. Files, keys and the database lie below the given folder and so outlast the
 * process.
 */
import { randomFillSync, randomUUID } from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { performance } from "node:perf_hooks";
import nodeProcess from "node:process";
import { pathToFileURL } from "node:url";
import { runInThisContext } from "node:vm";
import { getConfig } from "expo/config";
import { phoneSqliteIn } from "@/platform/database/phone-sqlite.fixture";
import { PROJECT_ROOT } from "@/scripts/project-root";
import { readExpoModules, readTurboModules } from "./declared-functions";
import { enterPhoneEngine } from "./engine";
import { hearFaults } from "./faults";
import { createFileModule } from "./files";
import { createTurboModules, dimensionsOf, type Module, reactNativeModules, standIn } from "./native-modules";
import { createFetchModule } from "./network";
import { changeWindow, fabricUIManager, measuring, window } from "./screen";
import type { Window } from "./view-layout";

type PhoneOptions = {
  platform: "android" | "ios";
  /** The application's code as it was bundled for this kind of phone. */
  bundle: string;
  /** The phone's storage, which outlives the application. */
  folder: string;
  /**
   * A function and not a value, because the trial may cut the connection in the middle of a life.
   */
  server: { origin: string; isConnected: () => boolean };
  /** Hears of everything that would be an error on a phone. */
  onFailure: (failure: string) => void;
};

/** No system lets a task work much longer. */
const TASK_LIMIT_MS = 30_000;

/** The height of a small phone's keyboard. */
const KEYBOARD = 253;

/** React Native's own. */
const START_LINE = 'Running "main"';

/**
 * The application learns this name from EVENT_NAME and listens for it, and runTask emits it; the
 * two must stay the same.
 */
const TASK_EVENT = "TaskManager.executeTask";

/** Starts the application in this process, which is a phone from then on. */
export function startPhone({ platform, bundle, folder, server, onFailure }: PhoneOptions) {
  const code = readFileSync(bundle, "utf8");
  // Filled by notifyTaskFinishedAsync and emptied by runTask, which has no other way to learn that
  // a task has ended.
  const finishedTasks: { result: unknown }[] = [];
  // Imported, its types would turn those of this machine's timers into a phone's.
  require("expo-modules-core/src/polyfill/dangerous-internal").installExpoGlobalPolyfill();
  // Exists only once the polyfill above has run. The classes made below extend its SharedObject.
  const expo = (globalThis as Module).expo as Module;
  const own: Record<string, Module> = {
    ...expoModules(platform, folder),
    ExpoSecureStore: createKeyStore(join(folder, "keys.json")),
    ExpoNetwork: { getNetworkStateAsync: async () => ({ type: "WIFI", isConnected: server.isConnected(), isInternetReachable: server.isConnected() }) },
    ExpoTaskManager: { EVENT_NAME: TASK_EVENT, notifyTaskFinishedAsync: async (_name: string, task: { result: unknown }) => void finishedTasks.push(task) },
    ExpoFetchModule: createFetchModule(expo.SharedObject, server),
    FileSystem: createFileModule(expo.SharedObject, folder),
    ExpoSQLite: phoneSqliteIn(join(folder, "Documents/SQLite")),
    ExpoCryptoAES: { EncryptionKey: class extends expo.SharedObject {}, SealedData: class extends expo.SharedObject {} },
  };
  // getRandomValues fills the caller's array in place and gives nothing back.
  own.ExpoCrypto = { getRandomValues: (bytes: Uint8Array) => void randomFillSync(bytes), randomUUID: () => randomUUID() };

  const expoDeclared = readExpoModules(platform);
  const turboDeclared = readTurboModules();
  const built: Module = {};
  // Modules are built at their first reading, as the TurboModules are, and kept in built, where
  // runTask finds them too. A name that the platform's packages do not declare gives undefined.
  expo.modules = new Proxy(built, {
    get(_modules, name: string) {
      const declared = expoDeclared.get(name);
      const base = Object.assign(new expo.NativeModule(), { __expo_module_name__: name, ViewPrototypes: {} });
      if (declared) built[name] ??= standIn({ name, declared, own: own[name], base, onFailure });
      return built[name];
    },
  });
  expo.getViewConfig = () => ({ validAttributes: {}, directEventTypes: {} });

  // Filled while the bundle runs. The loaders are kept uncalled, so a module is loaded only when
  // the system first needs it.
  const callable: Record<string, () => Module> = {};
  // Taken before enterPhoneEngine receives the phone's timers, so that idle work and the waiting
  // in runTask stay on this machine's own.
  const { queueMicrotask, setTimeout } = globalThis;
  const turboModules = {
    ...reactNativeModules(platform, onFailure),
    NativeDOMCxx: measuring,
    NativeMicrotasksCxx: { queueMicrotask },
    NativePerformanceCxx: { now: () => performance.now(), timeOrigin: () => performance.timeOrigin },
    NativeIdleCallbacksCxx: {
      requestIdleCallback: (work: (deadline: object) => void) => setTimeout(() => work({ didTimeout: false, timeRemaining: () => 10 }), 1),
    },
  };
  // With these two listeners the process lives on after an error, so a trial can go on and collect
  // further failures.
  nodeProcess.on("uncaughtException", (failure) => onFailure(String(failure.stack)));
  nodeProcess.on("unhandledRejection", (failure) => onFailure(`In a promise that nobody waits for: ${(failure as Error)?.stack ?? failure}`));
  const filename = `${platform}.js`;
  // Has to listen before the code runs, to hear faults of its loading. It passes on only errors
  // whose text holds this file name, so the same name must be given to runInThisContext.
  hearFaults(filename, onFailure);
  enterPhoneEngine(platform, {
    ...createTimers(),
    RN$Bridgeless: true,
    HermesInternal: { hasPromise: () => true, getRuntimeProperties: () => ({}) },
    RN$registerCallableModule: (name: string, load: () => Module) => {
      callable[name] = load;
    },
    nativeModuleProxy: createTurboModules({ platform, modules: turboDeclared, own: turboModules, onFailure }),
    nativeFabricUIManager: fabricUIManager,
    // Whoever holds the phone can read its log, and crash reports take it along.
    nativeLoggingHook: (line: string) => line === START_LINE || onFailure(`Written to the phone's log: ${line}`),
    nativePerformanceNow: () => performance.now(),
    expo,
  });
  // Runs the code against this process's globals and not in a context of its own, so that it finds
  // what was set up above.
  runInThisContext(code, { filename });

  return {
    /** The system shows the application. Until then it works in the background. */
    show: () => callable.AppRegistry!().runApplication("main", { rootTag: 1, initialProps: {}, fabric: true }),
    openLink: (url: string) => callable.RCTDeviceEventEmitter!().emit("url", { url }),
    /** Its user holds it otherwise, or sets other texts. */
    change(to: Partial<Window>): void {
      // The window changes first, because the event's dimensions are read from it.
      changeWindow(to);
      callable.RCTDeviceEventEmitter!().emit("didUpdateDimensions", dimensionsOf(platform, window));
    },
    /** Opens the keyboard, or closes it. */
    turnKeyboard(isOpen: boolean): void {
      // Set before the event is sent, so that whoever measures in answer to it sees the new
      // height. In a window 640 high, an open keyboard starts at 640 - 253 = 387, and a closed one
      // at 640 with a height of 0.
      window.keyboard = isOpen ? KEYBOARD : 0;
      const frame = { screenX: 0, screenY: window.height - window.keyboard, width: window.width, height: window.keyboard };
      // Opening gives keyboardWillShow on iOS and keyboardDidShow on Android. Android tells of its
      // keyboard only afterwards.
      const event = `keyboard${platform === "ios" ? "Will" : "Did"}${isOpen ? "Show" : "Hide"}`;
      callable.RCTDeviceEventEmitter!().emit(event, { duration: 0, easing: "keyboard", startCoordinates: frame, endCoordinates: frame });
    },
    /** Runs a background task as the system does; gives its result once the application has reported it. */
    async runTask(taskName: string): Promise<unknown> {
      // The module is in built only if the application has already asked for it while loading.
      built.ExpoTaskManager.emit(TASK_EVENT, { data: {}, error: null, executionInfo: { eventId: "1", taskName } });
      // Looks every 20 ms, at most 1500 times. The limit counts the pauses asked for and not the
      // clock, so the true wait may be somewhat longer.
      for (let waited = 0; !finishedTasks.length && waited < TASK_LIMIT_MS; waited += 20) await new Promise((resolve) => setTimeout(resolve, 20));
      // Taking the result out makes the next run wait for its own. After the limit the list is
      // empty and the answer is undefined, which the caller must treat as a failure.
      return finishedTasks.pop()?.result;
    },
  };
}

/** Whoever is asked has allowed it. */
const allowed = async () => ({ status: "granted", granted: true, canAskAgain: true, expires: "never" });

/**
 * Holds the modules whose answers are fixed. Those that need the server, storage or Expo's classes
 * are added in startPhone, where an entry of the same name would replace one from here.
 */
function expoModules(platform: "android" | "ios", folder: string): Record<string, Module> {
  // As a build does: with what the plugins add, without what only the native projects need.
  const { exp: config } = getConfig(PROJECT_ROOT, { isPublicConfig: true, skipSDKVersionRequirement: true });
  // Lies in the cache folder that createFileModule makes at the start, so printing need not create
  // it.
  const page = join(folder, "Library/Caches/page.pdf");
  const photo: Module = {
    width: 400,
    height: 300,
    // Gives the same picture back, so edits can be chained in whatever order. Its size stays 400
    // by 300 after a crop.
    crop: () => photo,
    renderAsync: async () => photo,
    saveAsync: async () => ({ base64: "/9j/2Q==" }),
    release: () => undefined,
  };
  // The manifest differs in form: Android hands it over as JSON text, iOS as an object.
  return {
    ExponentConstants: { manifest: platform === "android" ? JSON.stringify(config) : config, executionEnvironment: "bare", statusBarHeight: 24 },
    ExpoUpdates: { isEnabled: false, isEmbeddedLaunch: true, channel: "", runtimeVersion: config.version, initialContext: {} },
    ExpoFontLoader: { getLoadedFonts: () => [] },
    ExpoAsset: { downloadAsync: async (url: string) => url },
    ExpoBackgroundTask: { getStatusAsync: async () => 2 },
    ExpoPrint: {
      async printToFileAsync() {
        // The file is empty but real, so the application can copy, share or delete it by its uri.
        writeFileSync(page, "");
        return { uri: String(pathToFileURL(page)) };
      },
    },
    ExpoCamera: { getCameraPermissionsAsync: allowed, requestCameraPermissionsAsync: allowed },
    ExponentImagePicker: { requestCameraPermissionsAsync: allowed, launchCameraAsync: async () => ({ assets: [{ uri: "file:///photo.jpg" }] }) },
    ExpoImageManipulator: { manipulate: () => photo },
  };
}

/** Keeps its entries in a file, as a phone does in its key store. */
function createKeyStore(file: string): Module {
  // Read once at the start and then held in memory. A first life has no file yet and begins with
  // no entries.
  const entries: Record<string, string> = existsSync(file) ? JSON.parse(readFileSync(file, "utf8")) : {};
  // The value stands before the key, in the order in which the package calls the native side. An
  // undefined value deletes the entry.
  const write = (value: string | undefined, key: string) => {
    // Letters, digits, underscores, dots and hyphens pass, so "session.token-1" is valid, while an
    // empty key or one with a space or a colon is not.
    if (!/^[\w.-]+$/.test(key)) throw new Error(`Invalid key ${key}`);
    if (value === undefined) delete entries[key];
    else entries[key] = value;
    // The whole file is written at each change, so nothing is lost when the process ends abruptly.
    writeFileSync(file, JSON.stringify(entries));
  };
  return {
    AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY: 1,
    // A missing entry is null and not undefined, whereas an empty text that was stored comes back
    // as it is.
    getValueWithKeyAsync: async (key: string) => entries[key] ?? null,
    getValueWithKeySync: (key: string) => entries[key] ?? null,
    // Being async, this turns the error of an invalid key into a rejected promise; the Sync form
    // throws it at once.
    setValueWithKeyAsync: async (value: string, key: string) => write(value, key),
    setValueWithKeySync: write,
    deleteValueWithKeyAsync: async (key: string) => write(undefined, key),
  };
}

/** A phone's timers are numbers. */
function createTimers(): Module {
  // Held here because the functions returned below bear the same names and are meant to take the
  // global ones' place. Calling the globals from them could then lead back to themselves.
  const { setTimeout, clearTimeout, setInterval } = globalThis;
  // Node gives objects for its timers, so this leads from the number that the application holds to
  // the object that clearTimeout needs.
  const timers = new Map<number, unknown>();
  let last = 0;
  const note = (timer: unknown) => {
    // Counting up first makes 1 the first number, so no timer gets 0, which code that tests its
    // timer for truth would take for none.
    last += 1;
    timers.set(last, timer);
    return last;
  };
  const clear = (id: number) => {
    // One function serves all three kinds, since Node's clearTimeout stops intervals too. An
    // unknown number finds undefined, which clearTimeout ignores.
    clearTimeout(timers.get(id) as undefined);
    timers.delete(id);
  };
  return {
    setTimeout: (work: (...values: unknown[]) => void, ms?: number, ...values: unknown[]) => note(setTimeout(work, ms, ...values)),
    setInterval: (work: (...values: unknown[]) => void, ms?: number, ...values: unknown[]) => note(setInterval(work, ms, ...values)),
    // A frame comes after 16 ms, about sixty in a second, and its time is from the same clock as
    // nativePerformanceNow.
    requestAnimationFrame: (work: (now: number) => void) => note(setTimeout(() => work(performance.now()), 16)),
    clearTimeout: clear,
    clearInterval: clear,
    cancelAnimationFrame: clear,
  };
}
