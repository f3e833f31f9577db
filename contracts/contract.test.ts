import { isContractProcedure } from "@orpc/contract";
import { contract } from "./contract";
import { contractMethod } from "./contract-method";
import { DECLARED_PROCEDURES } from "./declared-procedures.fixture";

type Declared = (typeof DECLARED_PROCEDURES)[number];

function declarationsBelow(node: unknown, path: string[] = []): Declared[] {
  if (isContractProcedure(node)) {
    const { method, path: route, successStatus, summary } = node["~orpc"].route;
    return [[path.join("."), method ?? "", route ?? "", successStatus ?? null, summary ?? null]];
  }
  return Object.entries(node as object).flatMap(([key, child]) => declarationsBelow(child, [...path, key]));
}

const byPath = (a: Declared, b: Declared) => (a[0] < b[0] ? -1 : 1);
const declared = declarationsBelow(contract);

test("each procedure is declared with its method, route, success status and summary", () => {
  expect(declared.toSorted(byPath)).toEqual(DECLARED_PROCEDURES.toSorted(byPath));
});

test("a call travels as GET exactly where GET is declared", () => {
  for (const [path, method] of DECLARED_PROCEDURES) expect([path, contractMethod(path.split("."))]).toEqual([path, method === "GET" ? "GET" : "POST"]);
  for (const path of [[], ["members"], ["constructor"], ["members", "nothing"]]) expect(contractMethod(path)).toBe("POST");
});
