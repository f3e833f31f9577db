/*
 * Holds the contract tree against a fixed list of declared procedures, and the contract-method
 * helpers against the tree. The tree is flattened once into pairs of path and declaration, which
 * both tests read. A procedure that is added, renamed or rerouted therefore needs the same change
 * in the fixture.
 */
import { type AnyContractProcedure, isContractProcedure } from "@orpc/contract";
import { contract } from "./contract";
import { contractMethod, isSave } from "./contract-method";
import { DECLARED_PROCEDURES } from "./declared-procedures.fixture";

type Declared = (typeof DECLARED_PROCEDURES)[number];

/**
 * Walks down until a node is a procedure and stops there. Each child gets a new path array, so
 * siblings do not share one.
 */
function declarationsBelow(node: unknown, path: string[] = []): [path: string[], declaration: AnyContractProcedure["~orpc"]][] {
  if (isContractProcedure(node)) return [[path, node["~orpc"]]];
  return Object.entries(node as object).flatMap(([key, child]) => declarationsBelow(child, [...path, key]));
}

const byPath = (a: Declared, b: Declared) => (a[0] < b[0] ? -1 : 1);
const declarations = declarationsBelow(contract);

test("each procedure is declared with its method, route, success status and summary", () => {
  const declared = declarations.map(([path, { route }]): Declared => {
    return [path.join("."), route.method ?? "", route.path ?? "", route.successStatus ?? null, route.summary ?? null];
  });
  expect(declared.toSorted(byPath)).toEqual(DECLARED_PROCEDURES.toSorted(byPath));
});

test("a call travels as GET exactly where GET is declared, and every other is a save unless it is declared to change nothing shown", () => {
  for (const [path, { route, meta }] of declarations) {
    const isGet = route.method === "GET";
    expect([path, contractMethod(path), isSave(path)]).toEqual([path, isGet ? "GET" : "POST", !isGet && !meta.changesNothingShown]);
  }
  // Paths that lead to no procedure count as POST and as a save. "constructor" is included because
  // every plain object inherits that name.
  for (const path of [[], ["members"], ["constructor"], ["members", "nothing"]]) expect([contractMethod(path), isSave(path)]).toEqual(["POST", true]);
});
