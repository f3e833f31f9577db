import { spawnSync } from "node:child_process";
import { cpSync, mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { PROJECT_ROOT } from "./project-root";

/**
 * What can be proved of the phones' builds without a phone toolchain: the byte code of both is made, and the generated
 * native projects hold the encrypted database, no cache of answers, the link scheme and the sentences with which the system
 * asks for permissions.
 */
const LEFT_OUT = new Set(["node_modules", ".git", "dist", "build", "android", "ios", ".expo"]);

const copy = mkdtempSync(join(tmpdir(), "tovrek-phones-"));
try {
  expo(PROJECT_ROOT, "export", "--platform", "android", "--platform", "ios", "--output-dir", join(copy, "bundles"));
  expectByteCode("android");
  expectByteCode("ios");

  const project = join(copy, "project");
  cpSync(PROJECT_ROOT, project, { recursive: true, filter: (path) => !LEFT_OUT.has(path.slice(PROJECT_ROOT.length + 1)) });
  symlinkSync(join(PROJECT_ROOT, "node_modules"), join(project, "node_modules"));
  expo(project, "prebuild", "--no-install", "--clean");

  expectIn(project, "android/gradle.properties", ["expo.sqlite.useSQLCipher=true"]);
  expectIn(project, "android/app/src/main/AndroidManifest.xml", ['android:scheme="tovrek"', "android.permission.CAMERA", 'android:scheme="whatsapp"']);
  expectIn(project, "android/app/src/main/AndroidManifest.xml", ['SYSTEM_ALERT_WINDOW" tools:node="remove"']);
  expectIn(project, "ios/Podfile.properties.json", ['"expo.sqlite.useSQLCipher": "true"']);
  expectIn(project, "ios/TovrekGym/Info.plist", [
    "<string>tovrek</string>",
    "<string>whatsapp</string>",
    "NSCameraUsageDescription",
    "NSPhotoLibraryUsageDescription",
    "com.expo.modules.backgroundtask.processing",
  ]);
  expectIn(project, "ios/TovrekGym/AppDelegate.swift", ["URLCache(memoryCapacity: 0, diskCapacity: 0", "isExcludedFromBackup = true"]);
  console.log("Both phone bundles and both native projects are sound.");
} finally {
  rmSync(copy, { recursive: true, force: true });
}

function expo(folder: string, ...command: string[]): void {
  const env = { ...process.env, CI: "1", EXPO_OFFLINE: "1", EXPO_NO_TELEMETRY: "1" };
  const result = spawnSync("npx", ["expo", ...command], { cwd: folder, encoding: "utf8", env });
  if (result.status !== 0) fail(`expo ${command[0]} failed:\n${result.stdout}\n${result.stderr}`);
}

function expectByteCode(platform: string): void {
  const files = readdirSync(join(copy, "bundles/_expo/static/js", platform));
  if (!files.some((name) => name.endsWith(".hbc"))) fail(`No byte code was made for ${platform}.`);
}

function expectIn(folder: string, file: string, texts: string[]): void {
  const content = readFileSync(join(folder, file), "utf8");
  for (const text of texts) if (!content.includes(text)) fail(`${file} lacks ${text}`);
}

function fail(message: string): never {
  throw new Error(message);
}
