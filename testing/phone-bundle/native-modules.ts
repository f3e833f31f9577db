/*
 * Builds the objects that the application's code takes for native modules. standIn turns a
 * package's list of declared functions into one module: silent defaults first, then the trial's
 * own answers over them, then a check on the number of arguments around the result.
 * createTurboModules does this for React Native's modules one by one, when each is first asked
 * for, and reactNativeModules supplies the answers that the application depends on. Failures go to
 * the callback that the caller hands in, while dialogs, speech and the window are shared with the
 * screen's and the speech's files.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { PROJECT_ROOT } from "../../scripts/project-root";
import type { Declared } from "./declared-functions";
import { closeDialog, window } from "./screen";
import { speak } from "./speech";
import { INSETS, type Window } from "./view-layout";

// biome-ignore lint/suspicious/noExplicitAny: native modules hold functions and constants of every kind
export type Module = Record<string, any>;

/**
 * What own holds replaces the defaults. The object given as base is itself filled and returned, so
 * a caller must not use one base for two modules.
 */
type StandIn = { name: string; declared: Declared; own?: Module; base?: Module; onFailure: (failure: string) => void };

/**
 * A stand-in offers the functions that its package declares and nothing else: a call of any other one fails, as on a phone. Those
 * that no trial looks at do nothing.
 */
export function standIn({ name, declared, own = {}, base = {}, onFailure }: StandIn): Module {
  // Defaults come first so that own can replace them. A function declared to answer with a promise
  // must give one even when it does nothing, since callers may chain on it.
  for (const [method, { answers }] of declared) base[method] = answers === "promise" ? async () => null : () => null;
  for (const [property, value] of Object.entries(own)) {
    // An own function that the package does not declare stops the trial when the module is built,
    // so a renamed or misspelt one cannot go unnoticed. Names with a capital are let through, as
    // classes such as NativeRequest are functions too, and so are values that are no functions.
    if (typeof value === "function" && !/^[A-Z]/.test(property) && !declared.has(property)) throw new Error(`${name} has no function ${property}.`);
    base[property] = value;
  }
  // This runs last, so that it wraps own functions as well as defaults. Classes stay bare because
  // a wrapping arrow function could not be constructed with new.
  for (const [method, { most }] of declared) {
    // Taken before the wrapper replaces it, or the wrapper would call itself without end. The
    // wrapper later calls it without its object, so an own function with a limit cannot rely on
    // this.
    const answer = base[method];
    if (/^[A-Z]/.test(method) || most === Number.POSITIVE_INFINITY) continue;
    base[method] = (...given: unknown[]) => {
      // With most at 1, a call with one argument or none passes, and a call with two is reported
      // and then throws. The report comes first because the application may catch the error.
      if (given.length <= most) return answer(...given);
      onFailure(`${name}.${method} takes ${most} arguments and got ${given.length}.`);
      throw new Error("Too many arguments");
    };
  }
  return base;
}

/** The switches of React Native as they are in a build that changes none. */
function readFeatureFlags(): Module {
  // The defaults are read from the installed package's source, so they follow its version. A
  // getter written with 'someFlag' and false becomes someFlag: () => false; JSON.parse turns the
  // text into a real boolean, as the text "false" would count as true.
  const source = readFileSync(join(PROJECT_ROOT, "node_modules/react-native/src/private/featureflags/ReactNativeFeatureFlags.js"), "utf8");
  return Object.fromEntries([...source.matchAll(/createNativeFlagGetter\('(\w+)', ([^)]+)\)/g)].map(([, name, value]) => [name, () => JSON.parse(value!)]));
}

/**
 * Merged in front of a module's declared functions, so a package's own declaration of the same
 * name wins.
 */
const EVENTS: Declared = new Map(["addListener", "removeListeners"].map((name) => [name, { answers: "value", most: 1 }]));

/** Modules that release builds lack, or that the application must do without. */
const ABSENT = /^(RedBox|DevSettings|DevMenu|DevLoadingView|LogBox|JSCHeapCapture|SampleTurboModule|ReactDevTools.*|NativeViewTransitionCxx)$/;

/**
 * The keys of own are module names, and an entry takes effect only if modules declares that name
 * too.
 */
type TurboModules = { platform: "android" | "ios"; modules: Map<string, Declared>; own: Record<string, Module>; onFailure: (failure: string) => void };

export function createTurboModules({ platform, modules, own, onFailure }: TurboModules): Module {
  const built: Module = {};
  // A module is built at its first reading and kept, so later readings give the same object. An
  // undefined answer means that the phone has no such module.
  return new Proxy(built, {
    get(_modules, name: string) {
      const declared = modules.get(name);
      if (!declared || ABSENT.test(name) || isOfOther(platform, name)) return undefined;
      // Those that tell of events count who listens, also where the package forgets to say so.
      built[name] ??= standIn({ name, declared: new Map([...EVENTS, ...declared]), own: own[name], onFailure });
      return built[name];
    },
  });
}

const ANDROID_ONLY = [
  "AccessibilityInfo",
  "DialogManagerAndroid",
  "IntentAndroid",
  "PermissionsAndroid",
  "ToastAndroid",
  "DeviceEventManager",
  "HeadlessJsTaskSupport",
];
const IOS_ONLY = [
  "AccessibilityManager",
  "ActionSheetManager",
  "AlertManager",
  "KeyboardObserver",
  "LinkingManager",
  "PushNotificationManager",
  "SettingsManager",
];

/**
 * The lists are crossed on purpose: on iOS the Android names are the foreign ones. A name in
 * neither list exists on both platforms.
 */
const isOfOther = (platform: "android" | "ios", name: string) => (platform === "ios" ? ANDROID_ONLY : IOS_ONLY).includes(name);

/** The size of the screen, as the phones' own side tells it: Android in dots, iPhones in points. */
export function dimensionsOf(platform: "android" | "ios", { width, height, fontScale }: Window): Module {
  if (platform === "ios") return { window: { width, height, scale: 2, fontScale }, screen: { width, height, scale: 2, fontScale } };
  // A window 360 wide is told as 720 dots at scale 2, from which React Native gets back its 360.
  // The density is 320 because Android counts 160 to a scale of 1.
  const dots = { width: 2 * width, height: 2 * height, scale: 2, fontScale, densityDpi: 320 };
  return { windowPhysicalPixels: dots, screenPhysicalPixels: dots };
}

/** What the application asks of React Native's own modules. */
export function reactNativeModules(platform: "android" | "ios", report: (failure: string) => void): Record<string, Module> {
  // The values are worked out once, when reactNativeModules runs. getConstants therefore keeps
  // telling the window's size at the start, and later sizes reach the application through the
  // event that phone.ts sends.
  const constants = (values: object) => ({ getConstants: () => values });
  const version = { major: 0, minor: 88, patch: 2, prerelease: null };
  const animated = {
    // An animation ends without frames in between. The timer makes end run after this call has
    // returned, not within it.
    startAnimatingNode: (_id: number, _node: number, _config: object, end: (result: object) => void) => setTimeout(() => end({ finished: true, value: 1 }), 0),
  };
  const links = { canOpenURL: async () => true };
  return {
    NativeReactNativeFeatureFlagsCxx: readFeatureFlags(),
    PlatformConstants: constants(
      platform === "ios"
        ? { osVersion: "27.0", systemName: "iOS", interfaceIdiom: "phone", isTesting: false, forceTouchAvailable: false, reactNativeVersion: version }
        : {
            Version: 36,
            Release: "16",
            Model: "Phone",
            Brand: "phone",
            Manufacturer: "phone",
            uiMode: "normal",
            isTesting: false,
            reactNativeVersion: version,
          },
    ),
    DeviceInfo: constants({ Dimensions: dimensionsOf(platform, window) }),
    SourceCode: constants({ scriptURL: "file:///bundle/main.jsbundle" }),
    I18nManager: constants({ isRTL: false, doLeftAndRightSwapInRTL: true, localeIdentifier: "en_IN" }),
    StatusBarManager: constants({ HEIGHT: 24, DEFAULT_BACKGROUND_COLOR: 0 }),
    RNCSafeAreaContext: constants({
      initialWindowMetrics: { insets: INSETS, frame: { x: 0, y: 0, width: window.width, height: window.height } },
    }),
    AppState: { ...constants({ initialAppState: "active" }), getCurrentAppState: (tell: (state: object) => void) => tell({ app_state: "active" }) },
    Appearance: { getColorScheme: () => "light" },
    // Nobody confirms what the system's own dialog asks.
    AlertManager: {
      // The answer is the number of the cancel button: a key of "1" gives 1, and a missing key
      // gives 0.
      alertWithArgs: ({ cancelButtonKey }: { cancelButtonKey?: string }, answer: (button: number) => void) =>
        closeDialog(() => answer(Number(cancelButtonKey ?? 0))),
    },
    DialogManagerAndroid: {
      ...constants({ dismissed: "dismissed" }),
      // The action has to equal the dismissed constant above, by which React Native tells a closed
      // dialog from a pressed button.
      showAlert: (_config: object, _fail: unknown, answer: (action: string) => void) => closeDialog(() => answer("dismissed")),
    },
    LinkingManager: links,
    IntentAndroid: links,
    NativeAnimatedModule: animated,
    NativeAnimatedTurboModule: animated,
    AccessibilityInfo: {
      announceForAccessibility: speak,
      ...Object.fromEntries(
        ["isReduceMotionEnabled", "isTouchExplorationEnabled", "isInvertColorsEnabled", "isHighTextContrastEnabled"].map((name) => [
          name,
          (tell: (is: boolean) => void) => tell(false),
        ]),
      ),
    },
    AccessibilityManager: { announceForAccessibilityWithOptions: speak },
    RNGoogleSignin: constants({}),
    ExceptionsManager: {
      // Five stack entries are enough to find the place and keep the report short.
      reportException: ({ message, stack }: { message: string; stack?: object[] }) => report(`${message}\n${JSON.stringify(stack?.slice(0, 5))}`),
    },
  };
}
