/*
 * Checks the edges of the cash request schemas, mostly through a table of named rules and one
 * separate test for values that parsing changes. Each row parses a value with its schema and
 * compares only whether it was accepted. The rows are built from the shared base values, with the
 * field under test added or overridden, so a change to a base value affects several rules at once.
 */
import * as v from "valibot";
import { cashDepositDiscrepancyReclassifyInput, cashDepositReclassificationRequestsInput, cashDepositVerifyInput } from "./cash-deposits";
import { cashHandoverStartInput, cashMovementRecordInput } from "./cash-movements";
import { cashCountCompleteInput, cashSessionOpenInput } from "./cash-sessions";

/**
 * It contains letters in lower case, so its upper-case form differs; the last test depends on
 * that.
 */
const ID = "0f8fad5b-d9cb-469f-a165-70867728950e";
/**
 * Incomplete by intent of its shape: each row adds the inner opening itself, since that is the
 * part being tested.
 */
const opening = { branchId: ID, currency: "INR", requestKey: "key" };
/**
 * Complete and valid as it stands, so a row that overrides one field is refused because of that
 * field alone.
 */
const movement = { sessionId: ID, kind: "manual_outflow", amountMinor: 1, description: "Change for the till", requestKey: "key" };
/**
 * Holds the bank's side only. The rows add the ids, amount and request key that their schema also
 * requires.
 */
const credit = { accountReference: "Main account", bankTransactionReference: "TX1", evidenceKind: "citation", evidenceReference: "Statement" };
const reclassification = { discrepancyId: ID, amountMinor: 1, reason: "Found", requestKey: "key" };

// A row without ok expects a refusal, because ok defaults to false when the row is unpacked. Only
// the success flag is compared, so a refused row would also pass if some other field were wrong;
// keep the rest of its value valid.
test.each([
  {
    rule: "an empty drawer may open",
    record: cashSessionOpenInput,
    value: { ...opening, opening: { kind: "counted", amountMinor: 0, source: "Safe" } },
    ok: true,
  },
  { rule: "a source of blanks is none", record: cashSessionOpenInput, value: { ...opening, opening: { kind: "counted", amountMinor: 0, source: "  " } } },
  { rule: "an unspecified opening names no amount", record: cashSessionOpenInput, value: { ...opening, opening: { kind: "unspecified", amountMinor: 5 } } },
  { rule: "an empty drawer may be counted", record: cashCountCompleteInput, value: { countId: ID, countedAmountMinor: 0 }, ok: true },
  { rule: "a count takes no request key", record: cashCountCompleteInput, value: { countId: ID, countedAmountMinor: 0, requestKey: "key" } },
  { rule: "a movement of 0 moves nothing", record: cashMovementRecordInput, value: { ...movement, amountMinor: 0 } },
  { rule: "a movement's other party may be null", record: cashMovementRecordInput, value: { ...movement, counterparty: null }, ok: true },
  { rule: "a movement ends at the limit", record: cashMovementRecordInput, value: { ...movement, amountMinor: 100_000_000_001 } },
  {
    rule: "an absent outgoing person is said with null",
    record: cashHandoverStartInput,
    value: { sessionId: ID, outgoingAssignmentId: null, incomingAssignmentId: ID, requestKey: "key" },
    ok: true,
  },
  { rule: "and not left out", record: cashHandoverStartInput, value: { sessionId: ID, incomingAssignmentId: ID, requestKey: "key" } },
  {
    rule: "a bank credit needs evidence",
    record: cashDepositVerifyInput,
    value: { removalMovementId: ID, amountMinor: 1, ...credit, evidenceReference: " ", requestKey: "key" },
  },
  {
    rule: "a verified deposit names no receiving session",
    record: cashDepositDiscrepancyReclassifyInput,
    value: { kind: "verified_deposit", ...reclassification, ...credit, sessionId: ID },
  },
  {
    rule: "a physical return does",
    record: cashDepositDiscrepancyReclassifyInput,
    value: { kind: "physical_return", ...reclassification, sessionId: ID, description: "Brought back" },
    ok: true,
  },
])("$rule", ({ record, value, ok = false }) => expect(v.safeParse(record, value).success).toBe(ok));

// Looks at the parsed value instead of the success flag, since both the lower-casing and the
// default status show only in what comes out.
test("ids come out in lower case, and requests are the pending ones unless asked otherwise", () => {
  expect(v.parse(cashDepositReclassificationRequestsInput, { removalMovementId: ID.toUpperCase() })).toEqual({ removalMovementId: ID, status: "pending" });
});
