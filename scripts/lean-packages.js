const assert = require("node:assert/strict");
const { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } = require("node:fs");
const { dirname, join } = require("node:path");
const { buildSync } = require("esbuild");

const ROOMS = ["api", "app", "auth", "contracts", "data", "features", "platform", "ui"];

const VALIDATOR = /^import \* as v from "valibot";$/m;
const DRAWINGS = /^import Svg(?:, \{\s*(\w+(?:,\s*\w+)*),?\s*\})? from "react-native-svg";$/m;

/**
 * Metro takes a package in whole, but the validator is one file of three hundred functions, the icons are a list of thirteen
 * hundred, and the drawings bring filters and a reader of SVG files. Writes each with what our modules name, and gives their paths.
 */
function writeLeanPackages(root) {
  const sources = ROOMS.flatMap((room) => readdirSync(join(root, room), { recursive: true }).map((path) => join(room, path)))
    .filter((path) => /(?<!\.test)\.tsx?$/.test(path))
    .map((path) => ({ path, text: readFileSync(join(root, path), "utf8") }));
  const schemas = sources.filter(({ path, text }) => path.startsWith("contracts") && VALIDATOR.test(text) && !/\bfields\.ts$/.test(path));
  const modules = new Set(schemas.map(({ path }) => path.replace(/\.ts$/, "")));
  const unknown = sources.flatMap(({ path, text }) => {
    const said = findUnknownWay(text) ?? (/^contracts|\.fixture\./.test(path) ? null : findSchemasTaken(text, modules));
    return said ? `${path}: ${said}` : [];
  });
  assert(unknown.length === 0, unknown.join("\n"));

  const texts = sources.map(({ text }) => text);
  const folder = join(root, "build/lean");
  mkdirSync(folder, { recursive: true });
  const write = (name, text) => {
    const path = join(folder, name);
    // Another build may be reading it.
    if (!existsSync(path) || readFileSync(path, "utf8") !== text) writeFileSync(path, text);
    return path;
  };
  return {
    validator: write("valibot.js", leanValidator(texts, root)),
    icons: write("Ionicons.json", leanIcons(readFileSync(join(root, "ui/theme/icon.tsx"), "utf8"))),
    drawings: write("drawings.js", leanDrawings(texts)),
  };
}

/**
 * What to write instead, for a module that takes of a package what builds leave out or don't find: it would miss what it names, and
 * often on phones alone. Null for any other module.
 */
function findUnknownWay(text) {
  const code = text.replace(/^import type [^;]+;$/gm, "");
  const rest = code.replace(VALIDATOR, "").replace(DRAWINGS, "");
  if (/["'`]valibot["'`/]/.test(rest) || (VALIDATOR.test(code) && /\bv\b(?!\.\w)/.test(rest))) {
    return 'Builds find the functions of valibot only as v.name, after import * as v from "valibot". Write them so.';
  }
  if (/["'`]react-native-svg["'`/]/.test(rest)) {
    return 'Builds find shapes only in import Svg, { Circle, Path } from "react-native-svg". Write it so, and types with import type.';
  }
  if (/\b(Flat|Section|Virtualized|VirtualizedSection)List\b/.test(code)) {
    return "Builds leave the long lists of React Native out. Take VirtualList of ui/blocks.";
  }
  return null;
}

/** What to write instead, for a module that takes more than types from one of the contract's modules that are full of schemas. */
function findSchemasTaken(text, modules) {
  const taken = [...text.matchAll(/^(?:import|export) (?!type )[^;"]* from "@\/(contracts\/[^"]+)";$/gm)].find(([, module]) => modules.has(module));
  return taken
    ? `Phones would load every schema of ${taken[1]}. Take only types from there, by import type, and values from a file without schemas, such as …-values.`
    : null;
}

function leanValidator(texts, root) {
  const words = new Set(texts.filter((text) => VALIDATOR.test(text)).flatMap((text) => text.match(/(?<=\bv\.)\w+/g) ?? []));
  const names = Object.keys(require("valibot")).filter((name) => words.has(name));
  const stdin = { contents: `export { ${names} } from "valibot";`, resolveDir: root };
  return buildSync({ stdin, bundle: true, format: "esm", write: false }).outputFiles[0].text;
}

/** Each icon that the type of their names lists. */
function leanIcons(list) {
  const names = new Set(list.match(/(?<=")[a-z0-9-]+(?=")/g));
  const icons = require("@expo/vector-icons/build/vendor/react-native-vector-icons/glyphmaps/Ionicons.json");
  return JSON.stringify(Object.fromEntries(Object.entries(icons).filter(([name]) => names.has(name))));
}

/** The shapes, each from its own file on a phone. */
function leanDrawings(texts) {
  const shapes = [...new Set(texts.flatMap((text) => DRAWINGS.exec(text)?.[1]?.match(/\w+/g) ?? []))].sort();
  const from = (shape) => `from "react-native-svg/src/elements/${shape}";`;
  return [`export { default } ${from("Svg")}`, ...shapes.map((shape) => `export { default as ${shape} } ${from(shape)}`)].join("\n");
}

module.exports = writeLeanPackages;
module.exports.findUnknownWay = findUnknownWay;
module.exports.findSchemasTaken = findSchemasTaken;

// Run by itself it is a part of `npm run check`.
if (require.main === module) {
  try {
    writeLeanPackages(dirname(__dirname));
  } catch (error) {
    console.error(error.message);
    process.exitCode = 1;
  }
}
