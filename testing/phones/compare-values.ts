/*
 * Replays what all clerks were told about their edits, oldest first, and derives for each field
 * the values it may now hold. Records that nobody edited are checked as well, on every field
 * edited elsewhere in their kind. Records that were not there before are not looked at.
 */
import { isDeepStrictEqual } from "node:util";
import { tracesOf } from "@/testing/errands/errand";
import type { Clerk } from "./clerk";
import type { ErrandBooks } from "./errand-books";

type Change = { values: Record<string, unknown>; isCertain: boolean; isPossible: boolean };

/** What staff set anew holds the value that was told last as saved, or one that stayed unclear; all else is as it was. */
export function compareValues({ clerks, before, books }: { clerks: readonly Clerk[]; before: ErrandBooks; books: ErrandBooks }): string[] {
  const changes = new Map<string, Map<unknown, Change[]>>();
  const entries = clerks.flatMap(({ errands }) => [...errands.values()]).sort((a, b) => a.toldAt - b.toldAt);
  for (const { trace: first, told, wasUnclear } of entries) {
    for (const { kind, where, sets } of tracesOf(first)) {
      if (!sets) continue;
      const ofKind = changes.get(kind) ?? new Map<unknown, Change[]>();
      changes.set(kind, ofKind);
      // A change can be both: unclear at first, then recorded on a retry.
      const change = { values: sets, isCertain: told === "recorded", isPossible: wasUnclear || (told !== "recorded" && told !== "refused") };
      ofKind.set(where.id, [...(ofKind.get(where.id) ?? []), change]);
    }
  }

  const problems: string[] = [];
  for (const [kind, ofKind] of changes) {
    const fields = new Set([...ofKind.values()].flat().flatMap(({ values }) => Object.keys(values)));
    for (const was of before[kind]!) {
      const is = books[kind]!.find(({ id }) => id === was.id);
      for (const field of fields) {
        const own = (ofKind.get(was.id) ?? []).filter(({ values }) => field in values);
        // If B was recorded and C stayed unclear, B or C is fair, whichever came first; the old
        // value is fair only while nothing was recorded for sure.
        const last = own.findLast(({ isCertain }) => isCertain);
        const fair = own.filter((change) => change === last || change.isPossible).map(({ values }) => values[field]);
        if (!last) fair.push(was[field]);
        if (!fair.some((value) => isDeepStrictEqual(value, is?.[field]))) {
          problems.push(`${field} of ${kind} ${was.id} is ${JSON.stringify(is?.[field])}, but was told to be ${JSON.stringify(fair)}`);
        }
      }
    }
  }
  return problems;
}
