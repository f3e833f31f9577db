import { type ChildProcess, spawn } from "node:child_process";
import { cpSync, globSync, mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync } from "node:fs";
import { tmpdir } from "node:os";
import { join, relative } from "node:path";
import { type RunningServer, startServer } from "@/server/start-server";
import { PROJECT_ROOT } from "./project-root";

/**
 * What can be proved of the phones' builds without a phone toolchain: both bundles run outside a phone, on stand-ins for its
 * native modules, and can be made into byte code; no first press on a control meets a mistake in the code, whether the screen tells
 * of it or not; in every screen and sheet all words can be read, on narrow phones, with large text and above the keyboard too; what
 * comes into view by itself is heard once by whoever uses a screen reader; the generated native projects hold the encrypted database,
 * no cache of answers, the link scheme and the sentences with which the system asks for permissions.
 */
const PLATFORMS = ["android", "ios"] as const;
type Platform = (typeof PLATFORMS)[number];

const LEFT_OUT = new Set(["node_modules", ".git", "dist", "build", "android", "ios", ".expo"]);
const HERMES = { darwin: "osx-bin/hermesc", win32: "win64-bin/hermesc.exe" } as Partial<Record<NodeJS.Platform, string>>;

const copy = mkdtempSync(join(tmpdir(), "tovrek-phones-"));
const running = new Set<ChildProcess>();

main()
  .then(() => console.log("Both phone bundles and both native projects are sound."))
  .catch((failure) => {
    console.error(failure.message);
    process.exitCode = 1;
  })
  .finally(() => {
    for (const child of running) child.kill();
    rmSync(copy, { recursive: true, force: true });
  });

async function main(): Promise<void> {
  const platforms = PLATFORMS.flatMap((platform) => ["--platform", platform]);
  // As in the builds for the stores, which leave the making small to the compiler, and with names that can be read in a failure.
  // The stand-in for the network leads every address to the trial's own server.
  await expo(PROJECT_ROOT, ["export", ...platforms, "--no-bytecode", "--no-minify", "--output-dir", join(copy, "bundles")], {
    EXPO_PUBLIC_API_URL: "http://localhost:4600",
  });
  await Promise.all([...PLATFORMS.flatMap((platform) => [live(platform), visitOthers(platform), makeByteCode(platform)]), checkProjects()]);
}

type Phone = { folder: string; paths: string[]; start: (life: string, paths?: string[]) => Promise<void> };

/** A phone in a gym of its own, with its storage in the folder. */
async function withPhone(platform: Platform, use: (phone: Phone) => Promise<void>): Promise<void> {
  const server = await startServer({ port: 0, dataFile: ":memory:", controls: true, members: 30, announce: () => {} });
  const folder = mkdtempSync(join(copy, `phone-${platform}-`));
  const start = (life: string, paths: string[] = []) =>
    run(
      process.execPath,
      ["--import", "tsx", "testing/phone-bundle/life.ts", platform, bundleOf(platform), folder, server.origin, life, ...paths],
      PROJECT_ROOT,
    );
  try {
    await use({ folder, paths: await readPaths(server), start });
  } finally {
    await server.close();
  }
}

/** The screens up to finance have as much to press as those after it, which a second phone takes at the same time. */
const halfOf = (paths: string[]) => paths.findIndex((path) => path.includes("/finance")) + 1;

function visitOthers(platform: Platform): Promise<void> {
  return withPhone(platform, ({ paths, start }) => start("signs in and presses everything", paths.slice(halfOf(paths))));
}

/** The lives of one phone, one after the other on the same storage. */
function live(platform: Platform): Promise<void> {
  return withPhone(platform, async ({ folder, paths, start }) => {
    await start("signs in and presses everything", paths.slice(0, halfOf(paths)));
    await start("gets no answer to a save");
    await start("offline");
    await start("syncs in the background");
    const readable = filesBelow(folder).filter((file) => !KEPT_FILES.test(file));
    if (readable.length > 0) throw new Error(`On ${platform} these files lie outside the key store and the encrypted databases: ${readable}`);
    await start("signs out");
    const entries = Object.keys(JSON.parse(readFileSync(join(folder, "keys.json"), "utf8")));
    const left = [...filesBelow(folder), ...entries].filter((name) => /\.db|db-key|session|validated|(active|last)-scope/.test(name));
    if (left.length > 0) throw new Error(`On ${platform} a sign-out leaves ${left}`);
  });
}

/** The key store's, the mark of an installation, and the databases. */
const KEPT_FILES = /^(keys\.json|Documents\/installed|Documents\/SQLite\/tovrek-staff-[0-9a-f]{16}\.db(-wal|-shm|-journal)?)$/;

function filesBelow(folder: string): string[] {
  const entries = readdirSync(folder, { recursive: true, withFileTypes: true });
  return entries.filter((entry) => entry.isFile()).map(({ parentPath, name }) => relative(folder, join(parentPath, name)));
}

/** The path of every route, within the sample gym and with a record of it where the route names one. */
async function readPaths(server: RunningServer): Promise<string[]> {
  const idOf = async (kind: string) => ((await (await fetch(`${server.origin}/trial/records?kind=${kind}`)).json()) as { id: string }[])[0]!.id;
  const ids: Record<string, string> = { memberId: await idOf("members"), assignmentId: await idOf("staffAssignments") };
  const gym = `?businessId=${await idOf("gyms")}`;
  return globSync("**/*.tsx", { cwd: join(PROJECT_ROOT, "app") })
    .filter((file) => !file.endsWith("_layout.tsx"))
    .sort()
    .map(
      (file) => `/${file.replace(/\([^)]+\)\//g, "").replace(/(^|\/)index\.tsx$|\.tsx$/, "")}`.replace(/\[(\w+)\]/g, (_name, id) => ids[id] ?? "unknown") + gym,
    );
}

async function makeByteCode(platform: Platform): Promise<void> {
  const compiler = join(PROJECT_ROOT, "node_modules/hermes-compiler/hermesc", HERMES[process.platform] ?? "linux64-bin/hermesc");
  // To optimise it takes six times as long, and refuses nothing more.
  await run(compiler, ["-emit-binary", "-Og", "-w", "-out", join(copy, `${platform}.hbc`), bundleOf(platform)], PROJECT_ROOT);
}

function bundleOf(platform: Platform): string {
  const folder = join(copy, "bundles/_expo/static/js", platform);
  return join(folder, readdirSync(folder)[0]!);
}

async function checkProjects(): Promise<void> {
  const project = join(copy, "project");
  cpSync(PROJECT_ROOT, project, { recursive: true, filter: (path) => !LEFT_OUT.has(path.slice(PROJECT_ROOT.length + 1)) });
  symlinkSync(join(PROJECT_ROOT, "node_modules"), join(project, "node_modules"));
  await expo(project, ["prebuild", "--no-install", "--clean"], { APP_VERSION: "7.8.9", BUILD_NUMBER: "70" });

  expectIn(project, "android/gradle.properties", ["expo.sqlite.useSQLCipher=true"]);
  expectIn(project, "android/app/build.gradle", ["versionCode 70\n", 'versionName "7.8.9"', "signingConfig signingConfigs.release\n"]);
  expectIn(project, "android/app/src/main/AndroidManifest.xml", [
    'android:scheme="tovrek"',
    'android:scheme="whatsapp"',
    '|navigation"',
    'android:supportsRtl="false"',
  ]);
  expectIn(project, "android/app/src/main/java/com/tovrek/gym/MainApplication.kt", ["maxRequestsPerHost = 20", "pingInterval(", "isOneShot() = true"]);
  expectIn(project, "android/app/src/main/res/values/styles.xml", ['enforceNavigationBarContrast" tools:targetApi="29">false<']);
  expectIn(project, "ios/Podfile.properties.json", ['"expo.sqlite.useSQLCipher": "true"']);
  const listed = ["<string>tovrek</string>", "<string>whatsapp</string>", "com.expo.modules.backgroundtask.processing"];
  expectIn(project, "ios/TovrekGym/Info.plist", [...listed, "<string>70</string>", "<string>7.8.9</string>", "<key>ITSAppUsesNonExemptEncryption</key>"]);
  expectPermissions(project);
  expectIn(project, "ios/TovrekGym/AppDelegate.swift", [
    "URLCache(memoryCapacity: 0, diskCapacity: 0",
    "isExcludedFromBackup = true",
    "AfterFirstUnlockThisDeviceOnly",
  ]);
}

/** What the application asks for, and what each permission is used for. */
const PERMISSIONS = {
  "android.permission.ACCESS_NETWORK_STATE": "to tell whether there is a network",
  "android.permission.CAMERA": "passes and photos",
  "android.permission.INTERNET": "the server",
  "android.permission.RECEIVE_BOOT_COMPLETED": "the background sync goes on after a restart",
  "android.permission.WRITE_EXTERNAL_STORAGE": "up to Android 9 the picker takes no photo without it",
  NSCameraUsageDescription: "passes and photos",
  NSPhotoLibraryUsageDescription: "a photo that is chosen",
};

/** A package that asks for more than is used would do so in the application's name. */
function expectPermissions(project: string): void {
  const manifests = globSync("node_modules/{*,@*/*}/android/src/main/AndroidManifest.xml", { cwd: PROJECT_ROOT }).map((file) => join(PROJECT_ROOT, file));
  const own = join(project, "android/app/src/main/AndroidManifest.xml");
  const asked = [own, ...manifests].flatMap((file) => readFileSync(file, "utf8").match(/<uses-permission[^>]*>/g) ?? []);
  const nameOf = (line: string) => line.match(/android:name="([^"]+)"/)?.[1] ?? line;
  const removed = new Set(asked.filter((line) => line.includes('tools:node="remove"')).map(nameOf));
  const sentences = readFileSync(join(project, "ios/TovrekGym/Info.plist"), "utf8").match(/NS\w+UsageDescription/g) ?? [];
  const found = [...new Set([...asked.map(nameOf).filter((name) => !removed.has(name)), ...sentences])].sort();
  if (found.join() !== Object.keys(PERMISSIONS).sort().join())
    throw new Error(`The native projects ask for other permissions than are used: ${found.join(", ")}`);
}

function expectIn(folder: string, file: string, texts: string[]): void {
  const content = readFileSync(join(folder, file), "utf8");
  for (const text of texts) if (!content.includes(text)) throw new Error(`${file} lacks ${text}`);
}

function expo(folder: string, command: string[], settings: Record<string, string> = {}): Promise<void> {
  return run("npx", ["expo", ...command], folder, { CI: "1", EXPO_OFFLINE: "1", EXPO_NO_TELEMETRY: "1", ...settings });
}

/** Fails with all that the program said. */
function run(program: string, values: string[], folder: string, settings: Record<string, string> = {}): Promise<void> {
  return new Promise((resolve, reject) => {
    const child = spawn(program, values, { cwd: folder, env: { ...process.env, ...settings } });
    running.add(child);
    let said = "";
    for (const stream of [child.stdout, child.stderr]) {
      stream.on("data", (part) => {
        said += part;
      });
    }
    child.on("error", reject);
    child.on("close", (code) => {
      running.delete(child);
      if (code === 0) resolve();
      else reject(new Error(`${program} ${values[0]} failed:\n${said}`));
    });
  });
}
