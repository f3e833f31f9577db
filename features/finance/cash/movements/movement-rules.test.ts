/*
 * Pins down the rules for cash movements: which kinds are offered, what is refused or sent, how a
 * row reads and when a correction is possible. A small factory builds movements from a base
 * expense of ₹360.00, and each case changes only the parts it is about. Problems are compared by
 * their exact wording, so a changed message in the rules needs a change here.
 */
import type { CashMovement } from "@/features/finance/cash/cash-records";
import { canCorrectMovement, checkMovement, movementMeta, movementTitle, offeredMovementKinds } from "./movement-rules";

/**
 * The base that cases spread their own rights over, so that a result can be put down to the rights
 * a case names.
 */
const NO_RIGHTS = { manage: false, recordExpense: false, correctExpense: false, verifyDeposit: false };

/**
 * The cast allows fields to be left out, such as effectiveAmountMinor, which the functions tested
 * here do not read. A rule that starts to read one would get undefined.
 */
const movement = (part: Partial<CashMovement>) =>
  ({
    id: "one",
    kind: "expense",
    direction: "outflow",
    amountMinor: 36_000,
    currency: "INR",
    description: "Water",
    correctedAmountMinor: 0,
    returnedAmountMinor: 0,
    ...part,
  }) as CashMovement;

// The two rights are separate: managing does not include recording expenses, and recording
// expenses brings none of the other kinds.
test("whoever may record expenses is offered nothing else", () => {
  expect(offeredMovementKinds({ ...NO_RIGHTS, recordExpense: true })).toEqual(["expense"]);
  expect(offeredMovementKinds({ ...NO_RIGHTS, manage: true })).not.toContain("expense");
});

/**
 * Description and payee carry spaces on both sides on purpose, to show that they are trimmed
 * before they are sent.
 */
const entries = { kind: "expense", amount: "360", description: " Water ", payee: " Cans ", originalId: "" } as const;
/**
 * One original for each kind of return, with ids that differ from each other, so that a match by
 * id alone can be told from a match by id and kind.
 */
const recorded = [movement({ id: "expense" }), movement({ id: "removal", kind: "deposit_removal" })];

// The first two cases are wrong in more than one field and so fix the order of the checks: amount
// before description, description before payee. In the last case the id does exist, but it belongs
// to an expense, which a deposit return may not name.
test.each([
  { rule: "no amount", entered: { ...entries, amount: "0", description: "" }, says: "Enter the movement amount in rupees." },
  { rule: "no purpose", entered: { ...entries, description: " ", payee: "" }, says: "Enter a purpose or note for this movement." },
  { rule: "an expense paid to nobody", entered: { ...entries, payee: " " }, says: "Enter the payee for this expense." },
  {
    rule: "an original that was chosen for another kind",
    entered: { ...entries, kind: "deposit_return" as const, originalId: "expense" },
    says: "Choose the original outflow this return gives back.",
  },
])("$rule is refused before anything is sent", ({ entered, says }) => expect(checkMovement(entered, "INR", recorded)).toEqual({ problem: says }));

// Fields left over from another kind must not be sent. The expense drops the chosen original, and
// the return drops the typed payee.
test("a payee belongs to an expense, and an original to a return", () => {
  const sent = { amountMinor: 36_000, description: "Water" };
  expect(checkMovement({ ...entries, originalId: "expense" }, "INR", recorded)).toMatchObject({
    payload: { ...sent, kind: "expense", counterparty: "Cans", returnsMovementId: null },
  });
  // The rows are matched as a list of exactly four, so a payee row that slipped into a return
  // would fail here too.
  expect(checkMovement({ ...entries, kind: "expense_return", originalId: "expense" }, "INR", recorded)).toMatchObject({
    payload: { ...sent, kind: "expense_return", counterparty: null, returnsMovementId: "expense" },
    rows: [{ label: "Kind" }, { value: "₹360.00" }, { value: "Water" }, { label: "Original movement", value: "expense · ₹360.00" }],
  });
  // The dinar has three decimals, so 5.25 becomes 5250 and not 525. The empty list of movements
  // does no harm, because an inflow by hand needs no original.
  expect(checkMovement({ ...entries, kind: "manual_inflow", amount: "5.25" }, "KWD", [])).toMatchObject({
    payload: { amountMinor: 5250, counterparty: null, returnsMovementId: null },
  });
});

// Both marks can stand side by side. A correction is only named, while a return shows its amount:
// 1,000 minor units read as ₹10.00.
test("a row says what became of its movement", () => {
  const both = movement({ correctedAmountMinor: 36_000, returnedAmountMinor: 1_000 });
  expect([movementTitle(both), movementMeta(both)]).toEqual(["−₹360.00", "Expense · Water · corrected · ₹10.00 returned"]);
  // The kind is still an expense here, which shows that the sign follows the direction alone.
  expect(movementTitle(movement({ direction: "inflow" }))).toBe("+₹360.00");
});

/**
 * A deposit with a single verification. Null means that the bank credit still counts, and an
 * object of whatever content means that it was itself corrected.
 */
const verified = (correction: object | null) => ({ verifications: [{ correction }] }) as Parameters<typeof canCorrectMovement>[2];

// Each right is tried alone, except for the inflow, which stays refused even with all three. In
// the last two cases a single minor unit is enough to block the correction.
test.each([
  { rule: "an expense by whoever may correct expenses", of: movement({}), rights: { correctExpense: true }, offered: true },
  { rule: "not an expense by whoever manages the drawer", of: movement({}), rights: { manage: true }, offered: false },
  { rule: "a removal by whoever verifies deposits", of: movement({ kind: "deposit_removal" }), rights: { verifyDeposit: true }, offered: true },
  {
    rule: "not a removal that the bank has credited",
    of: movement({ kind: "deposit_removal" }),
    rights: { manage: true },
    deposit: verified(null),
    offered: false,
  },
  { rule: "a removal whose credit was an error", of: movement({ kind: "deposit_removal" }), rights: { manage: true }, deposit: verified({}), offered: true },
  { rule: "no inflow", of: movement({ kind: "manual_inflow" }), rights: { manage: true, correctExpense: true, verifyDeposit: true }, offered: false },
  { rule: "nothing twice", of: movement({ correctedAmountMinor: 1 }), rights: { correctExpense: true }, offered: false },
  { rule: "nothing partly returned", of: movement({ returnedAmountMinor: 1 }), rights: { correctExpense: true }, offered: false },
])("may be corrected: $rule", ({ of, rights, deposit, offered }) => expect(canCorrectMovement(of, { ...NO_RIGHTS, ...rights }, deposit)).toBe(offered));
