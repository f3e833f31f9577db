/*
 * Checks the plan rules as plain functions, with no rendering and no server. The cases follow a
 * plan through its editor: price text to minor units and back, a draft to a checked payload, the
 * payload to review rows, and the held save to the request that is sent. The rest cover the
 * attempt key of an offer switch, the failure texts and the order of the history. Expected texts
 * are written out in full, so a change of wording in the rules fails here too.
 */
import {
  type ConfiguredPlan,
  coverageLabel,
  describeChange,
  draftFor,
  parsePriceInput,
  planOfferedAttemptEntity,
  planSaveBody,
  planSaveFailureCopy,
  planSavePayloadOf,
  planSaveRequest,
  priceInputText,
  sortHistory,
  validatePlanDraft,
} from "./membership-plan-rules";

/**
 * Used by several rows below. `HIGHEST` is the limit of 100_000_000_000 minor units as it reads
 * with two decimal places.
 */
const SHAPE = "Enter the price as digits with an optional decimal point, such as 1500 or 1500.50. Do not use symbols, commas or signs.";
const HIGHEST = "The price must be ₹1,000,000,000.00 or less.";

// A number in `price` is the expected amount in minor units, and a string is the expected refusal.
// The rows just at and just over the limit fix that the limit itself is accepted. "1.5" gives 1500
// in KWD and 150 in IDR, because the count of decimal places belongs to the currency.
test.each([
  { text: "1500", currency: "INR", price: 150_000 },
  { text: " 1500.5 ", currency: "INR", price: 150_050 },
  { text: "0", currency: "INR", price: 0 },
  { text: "1000000000", currency: "INR", price: 100_000_000_000 },
  { text: "1000000000.01", currency: "INR", price: HIGHEST },
  { text: "9".repeat(30), currency: "INR", price: HIGHEST },
  { text: "1500.505", currency: "INR", price: "This currency allows at most 2 decimal places." },
  ...["1,500", "+5", "1500.", ".5", "₹1500", "١٢"].map((text) => ({ text, currency: "INR", price: SHAPE })),
  { text: "  ", currency: "INR", price: "Enter a price." },
  { text: "1500.0", currency: "JPY", price: "This currency has no decimal places. Enter a whole number." },
  { text: "15a", currency: "JPY", price: "Enter the price as whole digits, such as 1500. Do not use symbols, commas or signs." },
  { text: "1.5", currency: "KWD", price: 1500 },
  { text: "1.5", currency: "IDR", price: 150 },
])("the price $text in $currency reads $price", ({ text, currency, price }) =>
  expect(parsePriceInput(text, currency)).toEqual(typeof price === "number" ? { ok: true, priceMinor: price } : { ok: false, error: price }),
);

// The reverse of the table above. 5 in INR needs leading zeros to become "0.05", JPY gets no
// point, and a price of null leaves the field empty.
test.each([
  [5, "INR", "0.05"],
  [0, "INR", "0.00"],
  [150_000, "JPY", "150000"],
  [1500, "KWD", "1.500"],
  [null, "INR", ""],
])("the price %j in %s stands in its field as %j", (price, currency, text) => expect(priceInputText(price, currency)).toBe(text));

test("selected branches are named when all names are known, else counted", () => {
  const names = new Map([
    ["a", "Marine Drive"],
    ["b", "Fort Kochi"],
  ]);
  // "x" has no name in the map, so `label("a", "x")` falls back to the count. The last case below
  // passes no lookup at all and is counted as well.
  const label = (...ids: string[]) => coverageLabel("selected", ids, (id) => names.get(id));
  expect([label("a", "b"), label("a", "x"), label(), coverageLabel("selected", ["a"])]).toEqual([
    "Selected: Marine Drive, Fort Kochi",
    "2 selected branches",
    "0 selected branches",
    "1 selected branch",
  ]);
});

/**
 * Priced at $50.00 and limited to two branches. The tests that work in INR therefore meet it as a
 * plan in a foreign currency.
 */
const plan: ConfiguredPlan = {
  state: "configured",
  id: "r1",
  planId: "p1",
  planKind: "monthly",
  label: "Monthly",
  offered: true,
  priceMinor: 5_000,
  currency: "USD",
  scope: "selected",
  branchIds: ["a", "b"],
  legacyDefault: false,
  reason: null,
  createdAt: "2031-01-01T00:00:00.000Z",
};

test("a plan priced in another currency is priced anew, and its review names both currencies", () => {
  const draft = draftFor(plan, "INR");
  expect(draft.priceText).toBe("");
  // The doubled and unordered ticks come out as "a", "b". Name and coverage then equal those of
  // the plan, so the review keeps just its Status and Price rows.
  const check = validatePlanDraft({ ...draft, priceText: "4000", branchIds: ["b", "a", "b"] }, "INR");
  expect(check).toEqual({ ok: true, payload: { label: "Monthly", offered: true, priceMinor: 400_000, scope: "selected", branchIds: ["a", "b"] } });
  expect(check.ok && describeChange(plan, check.payload, "INR")).toEqual([
    { label: "Status", from: "Offered", to: "Offered" },
    { label: "Price", from: "$50.00", to: "₹4,000.00" },
  ]);
});

test("each fault of a draft is told at its field", () => {
  // A blank draft already lacks a name and a price. Selected scope without ticks and a reason one
  // character too long add the other two faults, and all four are told at once.
  const draft = { ...draftFor(null, "INR"), scope: "selected" as const, reasonText: "x".repeat(201) };
  expect(validatePlanDraft(draft, "INR")).toEqual({
    ok: false,
    errors: {
      label: "Enter a plan name.",
      price: "Enter a price.",
      reason: "The reason must be 200 characters or fewer.",
      branches: "Tick at least one branch for a selected-branch plan.",
    },
  });
});

test("a save tells the server its plan or its duration, and only selected branches by name", () => {
  const payload = { label: "Mornings", offered: true, priceMinor: 90_000, scope: "all" as const, branchIds: [] };
  const added = planSaveBody(null, "yearly", { ...payload, reason: "New" }, "key");
  // Scope "all" leaves `branchIds` out of the request altogether, not sent as an empty list.
  expect(planSaveRequest(added)).toEqual({
    planKind: "yearly",
    label: "Mornings",
    offered: true,
    priceMinor: 90_000,
    scope: "all",
    reason: "New",
    requestKey: "key",
  });
  expect(planSavePayloadOf(added)).toEqual({ ...payload, reason: "New" });
  // The kind "yearly" is passed here too, but an existing plan is named by its `planId` and the
  // kind is dropped.
  const revised = planSaveRequest(planSaveBody(plan, "yearly", { ...payload, scope: "selected", branchIds: ["a"] }, "key"));
  expect(revised).toEqual({ planId: "p1", label: "Mornings", offered: true, priceMinor: 90_000, scope: "selected", branchIds: ["a"], requestKey: "key" });
});

test("an offer that was begun on one revision is not repeated on the next", () => {
  // The key carries the revision id, price and time, so a newer revision of p1 gives a different
  // key.
  expect(planOfferedAttemptEntity(plan, false)).toBe("p1:off:from:r1:5000:2031-01-01T00:00:00.000Z");
});

// Both 409 rows are conflicts. The words "branch plans" in the message are what tells the first
// from the second.
test.each([
  [{ status: 409, message: "This gym has branch plans switched off." }, /^Branch coverage is not available/],
  [{ status: 409 }, /conflicts with an earlier request/],
  [undefined, /could not be reached/],
])("the failure %j says %s", (error, copy) => expect(planSaveFailureCopy(error)).toMatch(copy));

test("revisions of one moment stand in a fixed order, the newest first", () => {
  const revisions = [
    { id: "a", createdAt: "2031-01-01T00:00:00Z" },
    { id: "c", createdAt: "2031-01-01T00:00:00Z" },
    { id: "b", createdAt: "2031-02-01T00:00:00Z" },
  ];
  // "b" is the latest. "a" and "c" share a moment, so the higher id goes first.
  expect(sortHistory(revisions).map(({ id }) => id)).toEqual(["b", "c", "a"]);
});
