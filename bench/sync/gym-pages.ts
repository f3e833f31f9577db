/*
 * Makes up the members, visits and pull pages that the sync measurements work on. Each record
 * follows from its number alone, plus an optional change text, so the same number gives the same
 * record again and a visit can point to its member without a lookup. Numbers are counted out,
 * turned into records, cut into pages, and each page's records are then wrapped as a pull page.
 */
import type { PullPage } from "@/data/local/sync/pull-page";
import { pulledPage } from "@/data/local/sync/pull-page.fixture";

export const PAGE_SIZE = 500;

const NAMES = ["Asha Verma", "Ravi Menon", "Élodie Rao", "Imran Shaikh", "Meera Nair", "Tom Fernandes", "Farida Contractor"];

/**
 * Member 42 becomes a0000000-0000-4000-8000-000000000042. The padding makes the order of the texts
 * the order of the numbers within one kind.
 */
export function idOf(kind: "member" | "visit" | "branch", number: number): string {
  const first = { member: "a", visit: "b", branch: "c" }[kind];
  return `${first}0000000-0000-4000-8000-${String(number).padStart(12, "0")}`;
}

/** As the service lists a member. */
export function memberRecord(number: number, change = "") {
  // The change text goes into the name while the id stays, which gives a newer version of the same
  // member.
  return {
    id: idOf("member", number),
    memberNumber: `M-${String(number).padStart(5, "0")}`,
    displayName: `${NAMES[number % NAMES.length]} ${number}${change}`,
    phone: `+9198${String(number).padStart(8, "0")}`,
    email: `Member${number}@example.test`,
    homeBranchId: idOf("branch", 1),
    status: "active",
    createdAt: "2031-01-05T06:30:00.000Z",
    updatedAt: "2031-03-01T06:30:00.000Z",
    membership: { state: "active", expiringSoon: false, planKind: "monthly", startDate: "2031-03-01", lastValidDate: "2031-03-31" },
  };
}

/** As the service lists a visit; arrivals lie in the thirty days before the 10th of March. */
export function visitRecord(number: number, change = "") {
  // The factor scatters the arrivals: visit 1 comes 97 minutes after the start, while visit 500
  // gives 48,500 % 41,000 = 7,500 minutes, five days and five hours after it. As 97 and 41,000
  // share no factor, 41,000 visits in a row all differ in their minute.
  const arrivedAt = new Date(Date.UTC(2031, 1, 9, 4) + ((number * 97) % 41_000) * 60_000).toISOString();
  return {
    id: idOf("visit", number),
    memberId: idOf("member", number % 10_000),
    branchId: idOf("branch", 1),
    requestKey: `visit-${number}${change}`,
    arrivedAt,
    admissionBasis: "membership",
    recordedByAssignmentId: idOf("branch", 9),
    createdAt: arrivedAt,
    checkedOutAt: null,
    durationSeconds: null,
    source: "staff",
    recordedOffline: false,
    syncedAt: null,
    attestedArrivalAt: null,
    confirmedAt: null,
    retrospectiveReason: null,
    confirmingStaffDisplayName: null,
    invalid: false,
    latestCorrectionId: null,
    branchWarning: null,
  };
}

export const PROFILE = { name: "Harbour Gym", timezone: "Asia/Kolkata", currency: "INR" };

type Rows = Partial<Pick<PullPage["changes"], "businessProfile" | "members" | "visits">>;

/**
 * The window starts a day before the earliest arrival that visitRecord can give, so no visit made
 * here falls outside it.
 */
export function gymPage(rows: Rows, frame: Partial<Omit<PullPage, "changes">> = {}): PullPage {
  return pulledPage({ ...frame, changes: { visitWindowStart: "2031-02-08", ...rows } });
}

/**
 * The last page may be short: 1,100 items give pages of 500, 500 and 100. An empty list gives no
 * page.
 */
export function inPages<Item>(items: Item[]): Item[][] {
  return Array.from({ length: Math.ceil(items.length / PAGE_SIZE) }, (_, page) => items.slice(page * PAGE_SIZE, (page + 1) * PAGE_SIZE));
}

/**
 * Counts from 1, not 0, so the last number equals the count.
 */
export function listOf<Item>(count: number, make: (number: number) => Item): Item[] {
  return Array.from({ length: count }, (_, index) => make(index + 1));
}
