/*
 * Pulls made-up members into a local copy and checks what searching and listing give back. The
 * records go in through applyPullPage, so the columns that queries use are derived as in the app.
 * The first tests are about which members a search finds, in what order and how many. The later
 * ones move the clock past the last sync, where a membership's state must follow from its dates,
 * then try damaged records and the index behind the filters.
 */
import { MEMBERSHIP_FILTERS, type MembershipFilter } from "@/contracts/members/member-values";
import { asPullStore, openStaffDb, type PullStore } from "@/data/local/staff-db";
import { applyPullPage } from "@/data/local/sync/pull-apply";
import { pulledPage } from "@/data/local/sync/pull-page.fixture";
import { resetDatabases } from "@/platform/database/database-testing";
import type { MemberChoice } from "./chosen-members";
import { listLocalMembers, searchLocalMembers } from "./read-members";

let store: PullStore;

afterEach(() => jest.useRealTimers());

// The tests use ids such as "m7" again and again, so each needs a copy of its own.
beforeEach(async () => {
  resetDatabases();
  store = asPullStore(await openStaffDb("staff", "gym", { keyHex: "ab".repeat(32) }));
});

/**
 * The id comes from the number, so two members with one number, or two without any, would
 * overwrite each other. Fields in `more` win over the defaults.
 */
const member = (memberNumber: string, displayName: string, more = {}) => ({
  id: `m${memberNumber}`,
  memberNumber,
  displayName,
  phone: null,
  email: null,
  status: "active",
  ...more,
});

const numberOf = ({ memberNumber }: { memberNumber: string }) => memberNumber;

/**
 * Chosen for near misses: "Susanna" has "an" inside a word, "D’Souza" has the curly apostrophe,
 * and the numbers 7, 70 and 71 share a start.
 */
const MEMBERS = [
  member("7", "Élodie Anna Rao", { phone: "+91 98", email: "Anna@Gym.test" }),
  member("70", "Susanna Pai", { email: "pai@gym.test" }),
  member("71", "Tom Anders", { status: "archived" }),
  member("9", "Imran Shaikh", { status: "" }),
  member("10", "Ravi Menon"),
  member("12", "Rita D’Souza"),
];

// For " AN" the blank goes and the case is ignored: "an" starts a word in "Élodie Anna Rao" and in
// "Tom Anders", but in "Susanna" it follows an "s". Tom is archived and still found, since a
// search without a choice leaves no status out.
test.each<{ rule: string; query: string; choice?: MemberChoice; found: string[] }>([
  { rule: "the exact number comes first, then the others as text", query: "7", found: ["7", "70", "71"] },
  { rule: "one digit looks at numbers alone", query: "9", found: ["9"] },
  { rule: "one letter finds nothing", query: "A", found: [] },
  { rule: "two letters find the start of any word of a name, in any case", query: " AN", found: ["7", "71"] },
  { rule: "an accent counts", query: "éL", found: ["7"] },
  { rule: "a name may be typed whole", query: "anna rao", found: ["7"] },
  { rule: "words that do not follow each other are no name", query: "élodie rao", found: [] },
  { rule: "an apostrophe is found in either form", query: "d'sou", found: ["12"] },
  { rule: "a phone number is searched as it was typed", query: "+91 9", found: ["7"] },
  { rule: "an e-mail address in any case", query: "PAI@", found: ["70"] },
  { rule: "a status that is empty counts as active", query: "im", choice: { status: "active" }, found: ["9"] },
  { rule: "the archived are found when they are wanted", query: "an", choice: { status: "archived" }, found: ["71"] },
  { rule: "blanks find nothing", query: "  ", found: [] },
])("search: $rule", async ({ query, choice, found }) => {
  await applyPullPage(store, pulledPage({ changes: { members: MEMBERS } }));
  expect((await searchLocalMembers(store, query, choice)).map(numberOf)).toEqual(found);
});

test("members without a number, with letters in it or with odd blanks in their name keep their place among many others", async () => {
  // Thirty plain numbers, 100 to 129, are more than a search returns. The odd members must be
  // sorted in among them, not added after a list that is already full.
  const many = Array.from({ length: 30 }, (_, index) => member(`${100 + index}`, "Asha Verma"));
  const others = [member("", "Asha Rao"), member("1-A", "Asha Pai"), member("99", "Rao\u00a0Asha"), member("098", "Rao\tAsha"), member("b2", "Masha Jain")];
  await applyPullPage(store, pulledPage({ changes: { members: [...many, ...others] } }));
  const found = (await searchLocalMembers(store, "asha")).map(numberOf);
  // Three odd members and 22 plain ones, 100 to 121, make 25. "99" matches too, but as text it
  // sorts after 129 and falls off the end; "Masha" does not match, as "asha" is no start of a word
  // there.
  expect([found.length, ...found.slice(0, 5)]).toEqual([25, "", "098", "1-A", "100", "101"]);
  // One digit is compared with the start of numbers alone, which "098" and "99" fail. The hyphen
  // sorts before digits, so "1-A" precedes "100".
  expect((await searchLocalMembers(store, "1")).map(numberOf).slice(0, 2)).toEqual(["1-A", "100"]);
});

test("a letter that is somebody's whole number finds them alone", async () => {
  // Ravi and Rita have names with this letter, but a single letter is compared with whole member
  // numbers only.
  await applyPullPage(store, pulledPage({ changes: { members: [...MEMBERS, member("R", "Tom Anders")] } }));
  expect((await searchLocalMembers(store, "R")).map(numberOf)).toEqual(["R"]);
});

test("a search gives the first 25 of those whom the choice leaves", async () => {
  // The count also begins each number: 30 gives 30100 to 30129, 40 gives 40100 to 40139. Everybody
  // of the first branch thus sorts before everybody of the second.
  const kumars = (count: number, homeBranchId: string) =>
    Array.from({ length: count }, (_, index) =>
      member(`${count}${100 + index}`, "Asha Kumar", { homeBranchId, membership: membership("2031-02-01", "2031-12-31") }),
    );
  await applyPullPage(store, pulledPage({ changes: { members: [...kumars(30, "first"), ...kumars(40, "second"), member("50", "Ravi Kumar")] } }));
  const numbers = async (choice?: MemberChoice) => (await searchLocalMembers(store, "kumar", choice)).map(numberOf);
  // `kumars(25, "")` serves only to count to 25; the expected numbers are built from the index.
  expect(await numbers()).toEqual(kumars(25, "").map((_, index) => `30${100 + index}`));
  // The first 25 of all matches belong to the other branch, so a choice applied after the limit
  // would leave nobody here.
  expect(await numbers({ homeBranchId: "second" })).toEqual(kumars(25, "").map((_, index) => `40${100 + index}`));
  // Ravi Kumar has no membership and sorts last of 71, so he too is found only if the choice comes
  // before the limit.
  expect(await numbers({ membership: "none" })).toEqual(["50"]);
});

/** As the server described it on the day of the last sync, the eighth. */
const membership = (startDate: string, lastValidDate: string) => ({
  state: startDate > "2031-03-08" ? "scheduled" : lastValidDate < "2031-03-08" ? "ended" : "current",
  expiringSoon: false,
  planKind: "monthly",
  startDate,
  lastValidDate,
});

/**
 * Both days belong to the period: one that starts and ends on the same date lasts a day.
 */
type Dates = [start: string, last: string];

// Today is 10 March, so a last day of 17 March is seven days off and ends soon, while 18 March is
// eight off and does not. `dates` names the period that should be shown, by default the synced
// one.
test.each<{ rule: string; synced: Dates; others?: Dates[]; today: MembershipFilter; dates?: Dates }>([
  { rule: "a period that lasts seven days more ends soon", synced: ["2031-02-18", "2031-03-17"], today: "expiring_soon" },
  { rule: "one that lasts eight does not", synced: ["2031-02-18", "2031-03-18"], today: "current" },
  { rule: "one that ended yesterday is over", synced: ["2031-02-10", "2031-03-09"], today: "ended" },
  { rule: "one that begins today is current", synced: ["2031-03-10", "2031-04-09"], today: "current" },
  { rule: "one that begins tomorrow is not", synced: ["2031-03-11", "2031-04-10"], today: "scheduled" },
  {
    rule: "after one that ended, the one that has begun counts, and of two the later end",
    synced: ["2031-02-10", "2031-03-09"],
    others: [
      ["2031-03-09", "2031-03-12"],
      ["2031-03-10", "2031-05-09"],
      ["2031-06-01", "2031-06-30"],
    ],
    today: "current",
    dates: ["2031-03-10", "2031-05-09"],
  },
  {
    rule: "else the next one to begin",
    synced: ["2031-02-10", "2031-03-09"],
    others: [
      ["2031-06-01", "2031-06-30"],
      ["2031-04-01", "2031-04-30"],
    ],
    today: "scheduled",
    dates: ["2031-04-01", "2031-04-30"],
  },
  {
    rule: "else the last one that ended",
    synced: ["2031-02-07", "2031-03-08"],
    others: [["2031-03-09", "2031-03-09"]],
    today: "ended",
    dates: ["2031-03-09", "2031-03-09"],
  },
])("two days after the last sync: $rule", async ({ synced, others = [], today, dates = synced }) => {
  // 18:30 UTC on the ninth is midnight in Kolkata, five and a half hours ahead, so the gym's date
  // is already the tenth. A date taken in UTC would be a day short. The fake clock keeps running,
  // so that awaited work which uses timers can finish.
  jest.useFakeTimers({ now: new Date("2031-03-09T18:30:00Z"), advanceTimers: true });
  const periods = [synced, ...others].map(([startDate, lastValidDate], index) => ({
    id: `p${index}`,
    memberId: "m1",
    planKind: "monthly",
    startDate,
    lastValidDate,
  }));
  // The member still carries the state of the eighth. A period that ended on the ninth came as
  // "current" and must now read as ended.
  const changes = { businessProfile: { timezone: "Asia/Kolkata" }, members: [member("1", "Asha Rao", { membership: membership(...synced) })] };
  await applyPullPage(store, pulledPage({ changes: { ...changes, membershipPeriods: periods } }));
  // Written past the pull, which would store complete JSON only. It belongs to the same member, so
  // each case above must come out right in spite of a period that cannot be parsed.
  await store.exec("INSERT INTO membership_periods VALUES ('damaged', 'm1', '{\"startDate\":')");
  const [startDate, lastValidDate] = dates;
  // "expiring_soon" is a filter and not a state: such a membership is current, with a flag beside
  // it.
  const state = today === "expiring_soon" ? "current" : today;
  expect(await listLocalMembers(store, { limit: 9 })).toMatchObject([
    { membership: { state, expiringSoon: today === "expiring_soon", startDate, lastValidDate } },
  ]);
  // Keeps the name of each filter that finds the member; the empty arrays vanish in `flat`. This
  // shows that the filters agree with the state in the list, and that no other filter finds the
  // member as well.
  const filters = await Promise.all(
    MEMBERSHIP_FILTERS.map(async (filter) => ((await listLocalMembers(store, { membership: filter, limit: 9 })).length > 0 ? filter : [])),
  );
  expect(filters.flat()).toEqual(today === "expiring_soon" ? ["current", "expiring_soon"] : [today]);
});

test("a record with fields of another kind costs nobody the list, and is drawn as far as it can be", async () => {
  // The column for the number stays empty, as only strings are stored there, so the "7" expected
  // below has to come from the payload. A number can be shown as text, an object cannot and gives
  // null.
  const odd = { id: "m7", memberNumber: 7, displayName: null, phone: 98200, email: { of: "home" }, status: "active" };
  const members = [{ ...odd, membership: { ...membership("2031-02-01", "2031-12-31"), planKind: ["monthly"], startDate: {} } }, member("8", "Asha Rao")];
  await applyPullPage(store, pulledPage({ changes: { members } }));
  expect(await listLocalMembers(store, { limit: 9 })).toMatchObject([
    { displayName: "", memberNumber: "7", phone: "98200", email: null, membership: { planKind: null, startDate: null, lastValidDate: "2031-12-31" } },
    { displayName: "Asha Rao" },
  ]);
});

test("a pull gives an older copy the index in which filters look, and they look nowhere else", async () => {
  await applyPullPage(store, pulledPage({ resetLocal: true, hasMore: true, changes: { members: MEMBERS } }));
  // Runs the list with a `queryAll` that first asks SQLite how it would carry out each statement,
  // with the same parameters, and then runs it as usual. The plan is thus that of the real query.
  // The first step tells where the search for members begins.
  const plan = async () => {
    const steps: string[] = [];
    const queryAll: PullStore["queryAll"] = async (sql, params) => {
      for (const { detail } of await store.queryAll<{ detail: string }>(`EXPLAIN QUERY PLAN ${sql}`, params)) steps.push(detail);
      return store.queryAll(sql, params);
    };
    await listLocalMembers({ ...store, queryAll }, { membership: "scheduled", homeBranchId: "near", limit: 9 });
    return steps[0];
  };
  expect(await plan()).not.toContain("COVERING INDEX");
  await applyPullPage(store, pulledPage());
  // SQLite says "COVERING INDEX" when the index alone holds all that a step needs, so the table's
  // rows, with their long payloads, are not read for it.
  expect(await plan()).toContain("COVERING INDEX");
  // The limit of nine is above the number of members, so a row lost in the second pull would show.
  expect(await listLocalMembers(store, { limit: 9 })).toHaveLength(MEMBERS.length);
});
