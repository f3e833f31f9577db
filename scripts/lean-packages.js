const { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } = require("node:fs");
const { join } = require("node:path");
const { buildSync } = require("esbuild");

const ROOMS = ["api", "auth", "contracts", "data", "features", "platform", "ui"];

/**
 * Metro takes a package in whole, but the validator is one file of three hundred functions, the icons are a list of thirteen
 * hundred, and the drawings bring filters and a reader of SVG files. Writes each with what our modules name, and gives their paths.
 */
module.exports = function writeLeanPackages(root) {
  const sources = ROOMS.flatMap((room) => readdirSync(join(root, room), { recursive: true }).map((path) => join(root, room, path)))
    .filter((path) => /\.tsx?$/.test(path))
    .map((path) => readFileSync(path, "utf8"));
  const folder = join(root, "build/lean");
  mkdirSync(folder, { recursive: true });
  const write = (name, text) => {
    const path = join(folder, name);
    // Another build may be reading it.
    if (!existsSync(path) || readFileSync(path, "utf8") !== text) writeFileSync(path, text);
    return path;
  };
  return {
    validator: write("valibot.js", leanValidator(sources, root)),
    icons: write("Ionicons.json", leanIcons(sources)),
    drawings: write("drawings.js", leanDrawings(sources)),
  };
};

/** The functions that are called as `v.name` or by their own names. */
function leanValidator(sources, root) {
  const callers = sources.filter((text) => text.includes('from "valibot"')).join("\n");
  const words = new Set((callers.match(/\bv\.\w+|import \{[^}]+\} from "valibot"/g) ?? []).join(" ").match(/\w+/g));
  const names = Object.keys(require("valibot")).filter((name) => words.has(name));
  const stdin = { contents: `export { ${names} } from "valibot";`, resolveDir: root };
  return buildSync({ stdin, bundle: true, format: "esm", write: false }).outputFiles[0].text;
}

/** Each icon whose whole name stands somewhere as a text. */
function leanIcons(sources) {
  const texts = new Set(sources.join("\n").match(/(?<=")[a-z0-9-]+(?=")/g));
  const icons = require("@expo/vector-icons/build/vendor/react-native-vector-icons/glyphmaps/Ionicons.json");
  return JSON.stringify(Object.fromEntries(Object.entries(icons).filter(([name]) => texts.has(name))));
}

/** The shapes, each from its own file on a phone. */
function leanDrawings(sources) {
  const named = sources.flatMap((text) => text.match(/(?<=import Svg, \{)[^}]+(?=\} from "react-native-svg")/g) ?? []);
  const shapes = [...new Set(named.join().match(/\w+/g))].sort();
  const from = (shape) => `from "react-native-svg/src/elements/${shape}";`;
  return [`export { default } ${from("Svg")}`, ...shapes.map((shape) => `export { default as ${shape} } ${from(shape)}`)].join("\n");
}
