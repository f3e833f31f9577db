/*
 * Pins down which texts count as a pass token, when a failed scan goes out again unchanged, and
 * which kind each failure is given. The functions are called directly with plain values, so no
 * screen or server is involved. Several rows guard an order or an exact match in the rules.
 */
import { nextScanIntent, passScanFailure, scannedTokenLooksShaped, scanTokenInput } from "./pass-scan-rules";

/**
 * Seven characters six times and one more make the 43 that the pattern wants after the prefix.
 * Each repeat contains two hyphens in a row, which the long dash case needs.
 */
const TOKEN = `tvkp1_${"aZ09_--".repeat(6)}x`;

test.each([
  { rule: "a scanner's blanks and Enter are cut", text: `  ${TOKEN}\r\n`, shaped: true },
  { rule: "the long dash that an iPhone makes of two hyphens counts as both", text: TOKEN.replace(/--/g, "—"), shaped: true },
  { rule: "a no-break space is part of the text", text: `${TOKEN}\u00a0`, shaped: false },
  { rule: "one character too few", text: TOKEN.slice(0, -1), shaped: false },
  { rule: "one too many", text: `${TOKEN}x`, shaped: false },
  { rule: "another case", text: TOKEN.replace("tvkp", "TVKP"), shaped: false },
  { rule: "a link around it", text: `https://gym.example/${TOKEN}`, shaped: false },
])("a pass token: $rule", ({ text, shaped }) => {
  expect(scannedTokenLooksShaped(text)).toBe(shaped);
  // A shaped text must also be cleaned to exactly the token, since the cleaned text is what
  // counts.
  if (shaped) expect(scanTokenInput(text)).toBe(TOKEN);
});

test("only the same pass at the same branch repeats a failed request", () => {
  const scan = { token: "one", branchId: "here", assignmentId: "new" };
  const frozen = { token: "one", branchId: "here", requestKey: "pass-scan-1", expectedAssignmentId: "old" };
  // `toBe` compares identity: the frozen object itself comes back, with assignment "old" although
  // "new" is the current one.
  expect(nextScanIntent({ ...scan, frozen })).toBe(frozen);
  // Each change is spread last and overrides one value. Any one of them is enough for a new key
  // and the current assignment.
  for (const change of [{ token: "two" }, { branchId: "there" }, { frozen: null }]) {
    const next = nextScanIntent({ ...scan, frozen, ...change });
    expect([next.requestKey === frozen.requestKey, next.expectedAssignmentId]).toEqual([false, "new"]);
  }
});

/**
 * Without an argument there is no reason text, which tests the fallback for conflicts.
 */
const conflict = (error?: string) => ({ status: 409, data: { error } });

// "invalid branch" counts only for an invalid request and only as the whole reason. The text with
// two known phrases checks that the earlier entry wins.
test.each([
  { failure: { status: 404, data: { error: "invalid branch" } }, kind: "pass-unavailable" },
  { failure: { code: "BAD_REQUEST", data: { error: "invalid branch" } }, kind: "invalid-branch" },
  { failure: { status: 400, data: { error: "invalid branch id" } }, kind: "invalid" },
  { failure: conflict("idempotency key already used; staff assignment changed"), kind: "stale-key" },
  { failure: conflict("staff assignment changed"), kind: "assignment-changed" },
  { failure: conflict("member is archived"), kind: "archived" },
  { failure: conflict(), kind: "history-changed" },
  { failure: { code: "UNAUTHORIZED" }, kind: "unauthorized" },
  { failure: { status: 429 }, kind: "rate-limited" },
  { failure: { status: 500 }, kind: "server" },
  { failure: new Error("The server did not answer"), kind: "network" },
])("the failure $failure is $kind", ({ failure, kind }) => expect(passScanFailure(failure)).toBe(kind));
