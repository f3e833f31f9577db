/*
 * Turns schema objects of the validator back into the text of a module that builds them again. A
 * first walk counts how often a schema is referred to, and a second one writes the calls from the
 * inside out. What is referred to twice or more becomes a constant, and the rest is written in
 * place.
 */
import * as v from "valibot";

/** A schema or a rule of the validator: which function made it, and the values that it was given. */
type Node = {
  reference: { name: string };
  pipe?: readonly Node[];
  entries?: Readonly<Record<string, Node>>;
  options?: readonly unknown[];
  item?: Node;
  wrapped?: Node;
  value?: Node;
  key?: unknown;
  literal?: unknown;
  default?: unknown;
  requirement?: unknown;
  operation?: unknown;
};

/** Source text that makes the same schemas by calls of the validator alone. A schema that several others share is made once. */
export function bareSchemas(schemas: readonly unknown[]): string {
  const uses = new Map<Node, number>();
  const count = (node: Node): void => {
    // The parts are walked at the first meeting only, so a part used once inside a schema that
    // five others share still counts one and stays within that schema's constant.
    uses.set(node, (uses.get(node) ?? 0) + 1);
    if (uses.get(node) === 1) partsOf(node).forEach(count);
  };
  const roots = schemas as Node[];
  roots.forEach(count);

  const names = new Map<Node, string>();
  const lines: string[] = [];
  const write = (node: Node): string => {
    const known = names.get(node);
    if (known) return known;
    // The parts are written before this node takes its name and line, so a constant stands above
    // those that use it: a shared text within a shared object becomes shared0, and the object
    // shared1.
    const made = callOf(node, write);
    if ((uses.get(node) ?? 0) < 2) return made;
    const name = `shared${names.size}`;
    names.set(node, name);
    lines.push(`const ${name} = ${made};`);
    return name;
  };
  const written = roots.map(write);
  return `import * as v from "valibot";\nconst rule = () => true;\n${lines.join("\n")}\nglobalThis.schemas = [${written.join(",\n")}];`;
}

const isNode = (part: unknown): part is Node => typeof part === "object" && part !== null && "reference" in part;

function partsOf({ pipe, entries, options, item, wrapped, key, value }: Node): Node[] {
  // With a pipe its steps alone count, and callOf writes nothing else for such a node; the two
  // must agree on this, or the counts would not fit what is written.
  if (pipe) return pipe.filter(isNode);
  return [...Object.values(entries ?? {}), ...(options ?? []), item, wrapped, key, value].filter(isNode);
}

function callOf(node: Node, write: (part: Node) => string): string {
  const plain = (value: unknown): string => {
    if (isNode(value)) return write(value);
    if (Array.isArray(value)) return `[${value.map(plain).join(", ")}]`;
    if (typeof value === "function") return "rule";
    return value instanceof RegExp ? String(value) : String(JSON.stringify(value));
  };
  if (node.pipe) return `v.pipe(${node.pipe.map(plain).join(", ")})`;
  if (!(node.reference.name in v)) throw new Error(`The validator has no ${node.reference.name}.`);
  const fields =
    node.entries &&
    `{ ${Object.entries(node.entries)
      .map(([field, part]) => `${field}: ${write(part)}`)
      .join(", ")} }`;
  // The order is that of the validator's arguments, such as key before value and wrapped before
  // default. Only undefined is left out: a requirement of 0 becomes the text "0", which the last
  // filter keeps.
  const given = [node.key, node.item, node.wrapped, node.value, node.options, node.literal, node.default, node.requirement, node.operation];
  return `v.${node.reference.name}(${[fields, ...given.filter((part) => part !== undefined).map(plain)].filter(Boolean).join(", ")})`;
}
