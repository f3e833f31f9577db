/*
 * Writes a minimal Expo project into the build folder and exports it, as a base against which the
 * size of the real application can be held. It borrows the real project's libraries and Babel
 * settings, so those do not differ between the two. The export step stands alone, because it
 * serves any project folder.
 */
import { spawnSync } from "node:child_process";
import { cpSync, mkdirSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { PROJECT_ROOT } from "../scripts/project-root";

const folder = join(PROJECT_ROOT, "build/bench/empty-application");

/** An application of the same SDK and router whose only route shows one text; gives the folder of its bundle. */
export function buildEmptyApplication(platform: "web" | "android"): string {
  const output = join(folder, "dist", platform);
  // The output lies within this folder, so a call also removes the bundle of an earlier one, for
  // whichever platform. The linked node_modules goes as a link, and its target stays.
  rmSync(folder, { recursive: true, force: true });
  mkdirSync(join(folder, "app"), { recursive: true });
  symlinkSync(join(PROJECT_ROOT, "node_modules"), join(folder, "node_modules"));
  cpSync(join(PROJECT_ROOT, "babel.config.js"), join(folder, "babel.config.js"));
  writeFileSync(join(folder, "package.json"), JSON.stringify({ name: "empty", version: "1.0.0", main: "expo-router/entry" }));
  writeFileSync(
    join(folder, "app.json"),
    JSON.stringify({
      expo: { name: "empty", slug: "empty", scheme: "empty", plugins: ["expo-router"], web: { bundler: "metro" }, experiments: { reactCompiler: true } },
    }),
  );
  writeFileSync(join(folder, "app/index.js"), 'import { Text } from "react-native";\nexport default function Empty() {\n  return <Text>Empty</Text>;\n}\n');
  exportBundle(folder, platform, output);
  return output;
}

export function exportBundle(project: string, platform: "web" | "android", output: string): void {
  const env = { ...process.env, CI: "1", EXPO_OFFLINE: "1", EXPO_NO_TELEMETRY: "1" };
  const result = spawnSync("npx", ["expo", "export", "--platform", platform, "--output-dir", output], { cwd: project, encoding: "utf8", env });
  // spawnSync does not throw when the command fails. The status is null if a signal ended it,
  // which counts as a failure here too.
  if (result.status !== 0) throw new Error(`The ${platform} bundle could not be built.\n${result.stdout}\n${result.stderr}`);
}
