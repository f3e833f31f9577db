/*
 * Checks the server's records after a trial against what each clerk was told. `readErrandBooks`
 * takes a picture of the listed kinds; the caller needs one from before the errands, and
 * `compareErrands` takes the second itself. From the traces it works out how many new records of
 * each description there may be, counts the real ones, and then looks for new records that no
 * trace accounts for. The result is a list of sentences, empty when the books agree.
 */
import { type Trace, tracesOf } from "@/testing/errands/errand";
import type { Clerk } from "./clerk";
import { compareValues } from "./compare-values";
import type { GymServer } from "./gym-server";

export type Stored = { id: string } & Record<string, unknown>;

/** The records of the server that errands make or change, by their kind. */
export type ErrandBooks = Record<string, Stored[]>;

/** Who gets access back gets new ones, and the desk makes members and reports their cash. */
const MADE_BY_OTHERS = ["staffGrants", "financeGrants", "staffAssignments", "members", "paymentReports"];

/**
 * A trace that adds records must name a kind from this list: `compareErrands` looks it up in both
 * pictures unchecked, and would throw on a kind that was not read.
 */
const KINDS = [
  "cashSessions",
  "cashMovements",
  "cashChanges",
  "cashCounts",
  "cashHandovers",
  "depositVerifications",
  "depositDiscrepancies",
  "depositReclassifications",
  "paymentReports",
  "payments",
  "paymentResolutions",
  "paymentFollowUps",
  "invoices",
  "openingBalances",
  "suppliers",
  "supplierBills",
  "supplierBillAmounts",
  "supplierBillAdjustments",
  "supplierBillDisputes",
  "supplierPayouts",
  "supplierCreditApplications",
  "supplierCreditReturns",
  "supplierWriteOffs",
  "expenseClaims",
  "claimReimbursements",
  "membershipPeriods",
  "noteRevisions",
  "visitCorrections",
  "members",
  "memberInvitations",
  "memberReferrals",
  "memberPassEvents",
  "measurementRevisions",
  "announcements",
  "announcementPermissions",
  "planRevisions",
  "gyms",
  "branches",
  "reminderSettings",
  "taxSettings",
  "taxRates",
  "gatewayConfigs",
  "paymentCollections",
  "receivingAccounts",
  "ownerRequests",
  "staffAssignments",
  "staffInvitations",
  "staffGrants",
  "financeGrants",
];

export async function readErrandBooks(server: GymServer): Promise<ErrandBooks> {
  // One request for each kind, all at once, so the picture only holds together while nobody writes
  // to the server.
  return Object.fromEntries(await Promise.all(KINDS.map(async (kind) => [kind, await server.records<Stored>(kind)] as const)));
}

type Ended = { server: GymServer; clerks: readonly Clerk[]; before: ErrandBooks };

/** What was told as done is there once, what was told as refused is not, what stayed unclear at most once, and nothing else. */
export async function compareErrands({ server, clerks, before }: Ended): Promise<string[]> {
  const books = await readErrandBooks(server);
  const problems = compareValues({ clerks, before, books });
  /** Saves that look the same in the books are counted together. */
  const expected = new Map<string, { trace: Trace; marks: string[]; least: number; most: number }>();
  const explained = new Set<unknown>();
  for (const { email, errands } of clerks) {
    for (const [mark, { trace: first, told, wasUnclear }] of errands) {
      for (const trace of tracesOf(first)) {
        // A refusal after an unclear answer does not rule the record out, since the earlier
        // request may have been carried out.
        const isDenied = told === "refused" && !wasUnclear;
        if (trace.sets) {
          if (!isDenied) explained.add(trace.where.id);
          continue;
        }
        const name = JSON.stringify([trace.kind, trace.where]);
        const group = expected.get(name) ?? { trace, marks: [], least: 0, most: 0 };
        group.marks.push(`${mark} of ${email}`);
        // A named record is there once, however many were told that it is as they wanted it.
        if (told === "recorded") group.least = "id" in trace.where ? 1 : group.least + 1;
        // Three saves that look alike, told as recorded, unclear and refused outright, give
        // `least` 1 and `most` 2: one or two new records are then right, none or three are a
        // problem.
        if (!isDenied) group.most += 1;
        expected.set(name, group);
      }
      if (told === "unclear") problems.push(`${email} is still not sure of ${mark}`);
    }
  }
  for (const { trace, marks, least, most } of expected.values()) {
    const found = books[trace.kind]!.filter((record) => fits(record, trace.where));
    const count = found.length - before[trace.kind]!.filter((record) => fits(record, trace.where)).length;
    // Surplus records count as explained too, so a duplicate is reported once, by its count, and
    // not again as something nobody entered.
    for (const { id } of found) explained.add(id);
    if (count < least || count > most) problems.push(`${marks.join(", ")}: ${count} in the books, ${least} to ${most} as told (${JSON.stringify(trace)})`);
  }
  for (const kind of KINDS.filter((one) => !MADE_BY_OTHERS.includes(one))) {
    const known = new Set(before[kind]!.map(({ id }) => id));
    for (const record of books[kind]!)
      if (!known.has(record.id) && !explained.has(record.id)) problems.push(`nobody entered this of ${kind}: ${JSON.stringify(record)}`);
  }
  return problems;
}

/**
 * Tells whether `value` has at least what `wanted` names; further fields and entries do not
 * matter. Array entries match in any order, and two wanted ones may match the same entry.
 */
function fits(value: unknown, wanted: unknown): boolean {
  if (Array.isArray(wanted)) return wanted.every((entry) => (value as unknown[]).some((one) => fits(one, entry)));
  if (typeof wanted !== "object" || wanted === null) return value === wanted;
  return value !== null && Object.entries(wanted).every(([field, part]) => fits((value as Stored)[field], part));
}
