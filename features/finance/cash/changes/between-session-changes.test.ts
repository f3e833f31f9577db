/*
 * Pins down which closed sessions a change may follow and in which order its entries are checked.
 */
import { betweenSessionChangeCandidates, validateBetweenSessionChange } from "./between-session-changes";

/**
 * Main branch, INR and manageable unless a case says otherwise. The cast gives every session the
 * same currency type, also the one in USD.
 */
const session = (id: string, state: "open" | "closed", { branch = "main", currency = "INR", manage = true } = {}) =>
  ({ id, state, branch: { id: branch }, currency: currency as "INR", permissions: { manage } }) as const;

// Each list is newest first, as the function requires. An open session placed last still blocks
// its drawer, which shows that it is looked for before the closed ones are picked.
test.each([
  { rule: "the newest closed session of a drawer", sessions: [session("new", "closed"), session("old", "closed")], offered: ["new"] },
  { rule: "none while the drawer is open, wherever that stands", sessions: [session("old", "closed"), session("now", "open")], offered: [] },
  {
    rule: "the next one that the caller may manage",
    sessions: [session("theirs", "closed", { manage: false }), session("mine", "closed")],
    offered: ["mine"],
  },
  {
    rule: "an open session that the caller may not manage still closes its drawer",
    sessions: [session("theirs", "open", { manage: false }), session("mine", "closed")],
    offered: [],
  },
  {
    rule: "each currency and branch for itself",
    sessions: [session("open", "open"), session("usd", "closed", { currency: "USD" }), session("annex", "closed", { branch: "annex" })],
    offered: ["usd", "annex"],
  },
])("a change may follow $rule", ({ sessions, offered }) => expect(betweenSessionChangeCandidates(sessions).map(({ id }) => id)).toEqual(offered));

test("the amount is checked before the texts, in the drawer's own currency", () => {
  const blank = { sourceOrDestination: " ", purpose: "" };
  // All three entries are bad here, so the message proves that the amount comes first; zero is
  // refused just like no amount.
  expect(validateBetweenSessionChange({ amountText: "0", ...blank })).toEqual({ problem: "Enter the amount in rupees." });
  expect(validateBetweenSessionChange({ amountText: "5", ...blank })).toEqual({ problem: "Enter the source or destination and a purpose." });
  const told = { sourceOrDestination: "Owner", purpose: "Change" };
  // Yen have no smaller unit: "5,000" stays 5000, where a currency with hundredths would make it
  // 500000. The comma is accepted as grouping.
  expect(validateBetweenSessionChange({ amountText: "5,000", ...told, currency: "JPY" })).toEqual({ amountMinor: 5000 });
});
