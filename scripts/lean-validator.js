const { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } = require("node:fs");
const { join } = require("node:path");
const { buildSync } = require("esbuild");

const ROOMS = ["api", "auth", "contracts", "data", "features", "platform", "ui"];

/**
 * Metro takes a package in whole, and the validator is one file of three hundred functions. Writes one with those that our
 * modules call, as `v.name` or by their own names, and gives its path.
 */
module.exports = function writeLeanValidator(root) {
  const sources = ROOMS.flatMap((room) => readdirSync(join(root, room), { recursive: true }).map((path) => join(root, room, path)))
    .filter((path) => /\.tsx?$/.test(path))
    .map((path) => readFileSync(path, "utf8"))
    .filter((text) => text.includes('from "valibot"'));
  const words = new Set((sources.join("\n").match(/\bv\.\w+|import \{[^}]+\} from "valibot"/g) ?? []).join(" ").match(/\w+/g));
  const names = Object.keys(require("valibot")).filter((name) => words.has(name));

  const stdin = { contents: `export { ${names} } from "valibot";`, resolveDir: root };
  const { text } = buildSync({ stdin, bundle: true, format: "esm", write: false }).outputFiles[0];

  const folder = join(root, "build/lean");
  const path = join(folder, "valibot.js");
  mkdirSync(folder, { recursive: true });
  // Another build may be reading it.
  if (!existsSync(path) || readFileSync(path, "utf8") !== text) writeFileSync(path, text);
  return path;
};
