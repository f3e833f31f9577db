/**
 * Feeds short module texts to the two checks that run before the lean packages are written. One
 * looks for ways of naming a package that the builds can't follow, the other for values taken from
 * modules full of schemas. Both give null for a text they accept and a sentence for one they
 * refuse, and neither reads a file, so the texts here are all they need.
 */
const { findSchemasTaken, findUnknownWay } = require("./lean-packages");

/**
 * Each matches a part of one refusal that the other two lack, so a case fails if its text is
 * refused for the wrong reason.
 */
const FUNCTIONS = /only as v\.name, after import \* as v from "valibot"/;
const SHAPES = /only in import Svg, \{ Circle, Path \} from "react-native-svg"/;
const LISTS = /Take VirtualList/;

test.each([
  { way: "functions as v.name", text: 'import * as v from "valibot";\nexport const name = v.pipe(v.string(), v.trim());' },
  { way: "types of the validator", text: 'import type { InferOutput } from "valibot";\nconst twice = (v: number) => 2 * v;' },
  { way: "a drawing without shapes", text: 'import Svg from "react-native-svg";' },
  { way: "shapes", text: 'import Svg, { Circle, Path } from "react-native-svg";' },
  { way: "shapes over several lines", text: 'import Svg, {\n  Circle,\n  Path,\n} from "react-native-svg";' },
  { way: "types beside shapes", text: 'import Svg, { Path } from "react-native-svg";\nimport type { SvgProps } from "react-native-svg";' },
])("builds find $way", ({ text }) => expect(findUnknownWay(text)).toBeNull());

test.each([
  { way: "a function by its own name", text: 'import { string } from "valibot";', said: FUNCTIONS },
  { way: "the validator under another name", text: 'import * as valid from "valibot";', said: FUNCTIONS },
  { way: "a function taken out of v", text: 'import * as v from "valibot";\nconst { string } = v;', said: FUNCTIONS },
  { way: "a function named by a text", text: 'import * as v from "valibot";\nconst kind = v["string"]();', said: FUNCTIONS },
  { way: "a function handed on", text: 'export { string } from "valibot";', said: FUNCTIONS },
  { way: "the validator loaded on demand", text: 'const v = await import("valibot");', said: FUNCTIONS },
  { way: "shapes alone", text: 'import { Path } from "react-native-svg";', said: SHAPES },
  { way: "all shapes", text: 'import * as Drawing from "react-native-svg";', said: SHAPES },
  { way: "a shape under another name", text: 'import Svg, { Path as Line } from "react-native-svg";', said: SHAPES },
  { way: "a type among the shapes", text: 'import Svg, { Path, type SvgProps } from "react-native-svg";', said: SHAPES },
  { way: "a shape by its file", text: 'import Path from "react-native-svg/src/elements/Path";', said: SHAPES },
  { way: "a shape handed on", text: 'import Svg from "react-native-svg";\nexport { Path } from "react-native-svg";', said: SHAPES },
  { way: "a required shape", text: 'const { Path } = require("react-native-svg");', said: SHAPES },
  { way: "a list of React Native's", text: 'import { FlatList, View } from "react-native";', said: LISTS },
  { way: "an animated list", text: 'import { Animated } from "react-native";\nconst Rows = Animated.SectionList;', said: LISTS },
])("$way is refused with what to write instead", ({ text, said }) => expect(findUnknownWay(text)).toMatch(said));

// The second check goes by the module's path and by `import type`, not by what the taken name
// stands for: `NOTE_LENGTH` is refused from one file and accepted from another.
test.each([
  { what: "a value from among schemas", text: 'import { NOTE_LENGTH } from "@/contracts/notes";', isRefused: true },
  { what: "a value handed on from there", text: 'export {\n  NOTE_LENGTH,\n} from "@/contracts/notes";', isRefused: true },
  { what: "a type from among schemas", text: 'import type { noteSchema } from "@/contracts/notes";', isRefused: false },
  { what: "a value from a file of values", text: 'import { NOTE_LENGTH } from "@/contracts/note-limits";', isRefused: false },
])("$what is refused to phones: $isRefused", ({ text, isRefused }) => {
  // The set holds paths as the check cuts them out of an import, without `@/` and without an
  // ending.
  expect(findSchemasTaken(text, new Set(["contracts/notes"])) !== null).toBe(isRefused);
});
