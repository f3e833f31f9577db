import { globSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { PROJECT_ROOT } from "../../scripts/project-root";

/** What a native module offers: each function with how it answers and how many arguments it takes at most. */
export type Declared = Map<string, { answers: "value" | "promise"; most: number }>;

const PACKAGES = join(PROJECT_ROOT, "node_modules");

/** The modules of React Native and its companions, as their packages declare them to the script engine. */
export function readTurboModules(): Map<string, Declared> {
  const modules = new Map<string, Declared>();
  for (const file of find([
    "react-native/src/**/Native*.js",
    "react-native-*/src/**/Native*.ts",
    "@react-native-google-signin/google-signin/src/**/Native*.ts",
  ])) {
    const source = readFileSync(file, "utf8");
    const name = /TurboModuleRegistry\s*\.\s*get(?:Enforcing)?(?:<[^(]*>)?\(\s*['"](\w+)/.exec(source)?.[1];
    const [, body] = /interface Spec extends TurboModule \{([\s\S]*?)\n?\}\n/.exec(source) ?? [];
    if (!name || body === undefined) continue;
    const declared = modules.get(name) ?? new Map();
    for (const [, method, rest] of body.matchAll(/^ {2}(?:readonly )?\+?(\w+)\??(?::\s*\(|\(|:\s*\?\()([\s\S]*?)[;,](?=\n {2}\S|\n\n|$)/gm)) {
      declared.set(method!, { answers: /(=>|\):)\s*Promise</.test(rest!) ? "promise" : "value", most: Number.POSITIVE_INFINITY });
    }
    modules.set(name, declared);
  }
  return modules;
}

/** The modules of Expo's packages, as their source for this kind of phone defines them. */
export function readExpoModules(platform: "android" | "ios"): Map<string, Declared> {
  const modules = new Map<string, Declared>();
  const ending = platform === "ios" ? "ios/**/*.swift" : "android/src/main/**/*.kt";
  for (const file of find([`expo*/${ending}`, `@expo/*/${ending}`])) {
    const source = readFileSync(file, "utf8");
    const given = /(?:^\s*Name\((?:\w+\.)?|@ExpoModule\(\s*(?:name = )?)("?\w+)/m.exec(source)?.[1];
    // Some sources keep the name in a constant.
    const name = given?.startsWith('"') ? given.slice(1) : new RegExp(`(?:val|let) ${given}(?:: String)? = "(\\w+)"`).exec(source)?.[1];
    if (!name) continue;
    const declared: Declared = modules.get(name) ?? new Map();
    for (const { 0: start, 1: isAsync, 2: method, index } of source.matchAll(/\b(Async)?Function(?:WithoutArgs)?(?:<[^(]*>)?\(\s*"(\w+)"\s*[),]/g)) {
      const most = countArguments(source.slice(index + start.length));
      declared.set(method!, { answers: isAsync ? "promise" : "value", most: Math.max(declared.get(method!)?.most ?? 0, most) });
    }
    for (const [, before, method, rest] of source.matchAll(/@JS(?:\([^)]*\))?\s+([a-z ]*)\bfunc? (\w+)([^{=]*)/g)) {
      declared.set(method!, { answers: /\b(async|suspend)\b/.test(before! + rest!) ? "promise" : "value", most: countNames(rest!) });
    }
    modules.set(name, declared);
  }
  return modules;
}

/** Counts what the closure that begins here takes: `{ (key: String) in` or `{ key: String ->`. One without types may take any number. */
function countArguments(closure: string): number {
  const opening = /^\s*(?:Coroutine\s*)?\{\s*(?:\[[^\]]*\]\s*)?(?:\(([^{]*?)\)\s*(?:->[^{]*?)?\s+in\b|((?:\w+: [\w<>?., ]+?,?\s*)*)->)/.exec(closure);
  return opening ? countNames(opening[1] ?? opening[2]!) : Number.POSITIVE_INFINITY;
}

/** The promise is the phone's own. */
function countNames(names: string): number {
  return [...names.matchAll(/\w+\s*:\s*(\w+)/g)].filter(([, type]) => type !== "Promise").length;
}

function find(patterns: string[]): string[] {
  return globSync(patterns, { cwd: PACKAGES, exclude: ["**/__tests__/**"] }).map((file) => join(PACKAGES, file));
}
