/*
 * Tests the handover rules as plain functions, with no rendering and no server. The cases go from
 * who holds the drawer, through who hands it over and which side is acknowledged, to what the
 * checks make of typed entries. Staff, session and handover are partial objects cast to the full
 * record types, so a rule that begins to read another field gets undefined here and no type error.
 */
import type { CashHandover, CashSession, CashStaff } from "@/features/finance/cash/cash-records";
import {
  ABSENT,
  cashHolderAssignmentId,
  checkAcknowledgement,
  checkHandoverStart,
  checkReasoned,
  outgoingSide,
  rightsOfForm,
  sideOptions,
  sideToAcknowledge,
} from "./handover-rules";

/**
 * The dates are compared as text by the holder rule, which works because they are written year
 * first.
 */
const settled = (incomingAssignmentId: string, createdAt: string, status = "complete") => ({ incomingAssignmentId, createdAt, status });

// The second case puts the later handover last and makes it "exceptional", which shows that the
// list order does not matter and that this status counts as settled. In the third, neither status
// is settled, so the newer dates change nothing and the opener stays the holder.
test.each([
  { rule: "the opener before any handover", handovers: [], holder: "opener" },
  {
    rule: "the last one who took it over, in whatever order they are listed",
    handovers: [settled("first", "2026-01-01"), settled("last", "2026-01-02", "exceptional")],
    holder: "last",
  },
  {
    rule: "nobody new after a handover that was cancelled or waits",
    handovers: [settled("a", "2026-01-03", "cancelled"), settled("b", "2026-01-02", "incomplete")],
    holder: "opener",
  },
  { rule: "of one moment, the one that is listed first", handovers: [settled("newer", "2026-01-01"), settled("older", "2026-01-01")], holder: "newer" },
])("the drawer is held by $rule", ({ handovers, holder }) => expect(cashHolderAssignmentId({ openedBy: "opener" }, handovers)).toBe(holder));

const staff = ["anu", "binu"].map((id) => ({ assignmentId: id, label: id, role: "reception" })) as CashStaff[];
const session = { branch: { name: "Main" }, currency: "INR" } as CashSession;

test("the holder hands over unless somebody else was chosen or the holder has left", () => {
  const nobody = { outgoing: null, incoming: null };
  expect(outgoingSide(nobody, "anu", staff)).toBe("anu");
  // "left" is not among the staff, so the holder cannot be preselected.
  expect(outgoingSide(nobody, "left", staff)).toBe(ABSENT);
  // `ABSENT` is a choice like any other: only null lets the holder step in, although "anu" is on
  // the staff.
  expect(outgoingSide({ ...nobody, outgoing: ABSENT }, "anu", staff)).toBe(ABSENT);
  expect(sideOptions(staff, "anu")).toEqual([{ value: "binu", label: "binu (reception)" }]);
  // An absent outgoing side is sent as null but spelled out in the rows. The empty objects match
  // any row, so only the middle one is compared, though there must be three.
  expect(checkHandoverStart(ABSENT, "binu", session)).toMatchObject({
    payload: { outgoingAssignmentId: null },
    rows: [{}, { value: "Absent — exceptional takeover" }, {}],
  });
  expect(checkHandoverStart("anu", null, session)).toEqual({ problem: "Choose the incoming staff member." });
  expect(checkHandoverStart("anu", "anu", session)).toEqual({ problem: "Outgoing and incoming staff member must differ." });
});

const NO_RIGHTS = { acknowledgeIncoming: false, acknowledgeOutgoing: false, approve: false, resolve: false, cancel: false };

test("whoever may acknowledge both sides begins with the incoming one, and goes on with it although it is done by now", () => {
  const both = { ...NO_RIGHTS, acknowledgeIncoming: true, acknowledgeOutgoing: true };
  expect(sideToAcknowledge(both)).toBe("incoming");
  // The incoming right is gone by now and `resolve` is new. The merged rights keep the first from
  // `both` and take the second from `newest`.
  const newest = { ...NO_RIGHTS, acknowledgeOutgoing: true, resolve: true };
  expect(rightsOfForm(both, newest)).toEqual({ ...both, resolve: true });
  expect(sideToAcknowledge(rightsOfForm(both, newest))).toBe("incoming");
});

// The amount was typed for the outgoing side. Taking over the new incoming right at once would
// switch the side and send that amount for the wrong person.
test("an owner's count for their own side is not sent for the other, which is offered once theirs is done", () => {
  const own = { ...NO_RIGHTS, acknowledgeOutgoing: true };
  const other = { ...NO_RIGHTS, acknowledgeIncoming: true };
  expect(sideToAcknowledge(rightsOfForm(own, other))).toBe("outgoing");
});

test("an amount of the drawer's currency is sent for its side, and every reason is told", () => {
  const handover = { createdAt: "2026-03-05T10:00:00Z" } as CashHandover;
  const counted = { side: "incoming", handover } as const;
  // The yen has no smaller unit, so "1,000" becomes 1000 minor units and not 100000.
  expect(checkAcknowledgement({ ...counted, amount: "1,000", currency: "JPY" })).toMatchObject({ payload: { side: "incoming", countedAmountMinor: 1000 } });
  // Zero gets the same problem as an amount that cannot be read.
  expect(checkAcknowledgement({ ...counted, amount: "0", currency: "INR" })).toEqual({ problem: "Enter your counted amount in rupees." });
  expect(checkReasoned("approve", " ", handover)).toEqual({ problem: "Enter the reason for the exceptional takeover." });
  // The reason is trimmed before it is sent, which is also why the single blank above counts as
  // missing.
  expect(checkReasoned("cancel", " Later ", handover)).toMatchObject({
    payload: { action: "cancel", reason: "Later" },
    rows: [{ value: "Handover 5 Mar 2026" }, {}, {}],
  });
});
