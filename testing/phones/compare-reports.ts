/*
 * Checks reported money against the stored records. The caller takes the totals once before the
 * work and hands them back afterwards, so that only the growth between the two readings is
 * compared. The second part looks at the present state alone: what each cash movement stands for,
 * and what each listed drawer expects. Both parts share one reading of supplier payments by cash
 * movement, which keeps a payment made in cash from counting twice.
 */
import { totalByCurrency } from "@/features/finance/kit/figures/total-by-currency";
import type { CashCount, CashMovement, CashSession } from "@/server/records/cash";
import type { Payment } from "@/server/records/payments/payments";
import { sumOf, totalOf } from "@/server/store/sums";
import type { Clerk } from "./clerk";
import type { GymServer } from "./gym-server";

/** No report covers more; the week ends in it. */
export const YEAR = { from: "2030-03-15", to: "2031-03-15" };

type Totals = Record<"received" | "spent", { reported: number; recorded: number }>;

/** What the reports count, and what the records come to. */
export async function readTotals(server: GymServer, { api }: Clerk): Promise<Totals> {
  const [{ rows }, { months }, payments, movements, { payouts, returns, reimbursements, linkedOf }] = await Promise.all([
    api.financeReports.summary(YEAR),
    api.financeReports.spendingSummary(YEAR),
    server.records<Payment>("payments"),
    server.records<CashMovement>("cashMovements"),
    readSupplierMoney(server),
  ]);
  // What of a movement stands for a supplier's money is no expense beside it.
  const expenses = (wanted: CashMovement["kind"]) =>
    movements.filter(({ kind, correction }) => kind === wanted && !correction).map(({ id, amountMinor }) => ({ amountMinor: amountMinor - linkedOf(id) }));
  // With payouts of 500, an expense movement of 300 of which 200 is linked to them, and returns of
  // 50, the recorded spending is 500 + 100 - 50 = 550.
  return {
    received: { reported: totalOf(totalByCurrency(rows, ["collected", "undated_collections"])), recorded: totalOf(payments) },
    spent: {
      reported: sumOf(months, ({ moneyOutMinor }) => moneyOutMinor),
      recorded: totalOf([...payouts, ...reimbursements, ...expenses("expense")]) - totalOf([...returns, ...expenses("expense_return")]),
    },
  };
}

type SupplierMoney = { amountMinor: number; cashMovementId: string | null };

async function readSupplierMoney(server: GymServer) {
  // The results are taken by position, so this order must match the names on the next line.
  const kinds = ["supplierPayouts", "supplierCreditReturns", "claimReimbursements"];
  const [payouts = [], returns = [], reimbursements = []] = await Promise.all(kinds.map((kind) => server.records<SupplierMoney>(kind)));
  // Several payments may share one movement, and their amounts add up. Those without a movement
  // gather under null, which no movement id finds.
  const byMovement = Map.groupBy([...payouts, ...returns, ...reimbursements], ({ cashMovementId }) => cashMovementId);
  return { payouts, returns, reimbursements, linkedOf: (movementId: string) => totalOf(byMovement.get(movementId) ?? []) };
}

/** The week's money stands in the reports, no cash has paid more than it was, and each drawer expects what its movements come to. */
export async function compareReports(server: GymServer, owner: Clerk, before: Totals): Promise<string[]> {
  const problems: string[] = [];
  const now = await readTotals(server, owner);
  for (const way of ["received", "spent"] as const) {
    // A gap that was there before cancels out: 900 to 1400 reported and 1000 to 1500 recorded are
    // both 500 more.
    const [reported, recorded] = [now[way].reported - before[way].reported, now[way].recorded - before[way].recorded];
    if (reported !== recorded) problems.push(`the reports show ${reported} more ${way}, but ${recorded} was recorded`);
  }

  const [sessions, counts, movements, { linkedOf }, shown] = await Promise.all([
    server.records<CashSession>("cashSessions"),
    server.records<CashCount>("cashCounts"),
    server.records<CashMovement>("cashMovements"),
    readSupplierMoney(server),
    owner.api.cashSessions.list(),
  ]);
  for (const { id, amountMinor, correction } of movements) {
    // A corrected movement is worth nothing, so a payment still linked to it is reported.
    const left = correction ? 0 : amountMinor;
    if (linkedOf(id) > left) problems.push(`movement ${id} counts for ${left}, but stands for payments of ${linkedOf(id)}`);
  }
  for (const { id, expected } of shown.sessions) {
    // The last completed baseline count replaces the opening amount as the starting point.
    const baseline = counts.findLast(({ sessionId, purpose, state }) => sessionId === id && purpose === "baseline" && state === "completed");
    const start = baseline?.countedAmountMinor ?? sessions.find((session) => session.id === id)!.opening.amountMinor;
    // Movements count from the start of the baseline count, and one recorded at that very moment
    // is left out. Without a baseline the empty string sorts before every timestamp, so all
    // uncorrected movements count.
    const since = movements.filter(({ sessionId, recordedAt, correction }) => sessionId === id && !correction && recordedAt > (baseline?.startedAt ?? ""));
    const moved = totalOf(since.filter(({ direction }) => direction === "inflow")) - totalOf(since.filter(({ direction }) => direction === "outflow"));
    // From 5000, with 1200 in and 700 out, 5500 is due. An unknown start leaves the due amount
    // null, and the drawer must then expect null too.
    const due = start === null ? null : start + moved;
    if (expected.amountMinor !== due) problems.push(`drawer ${id} expects ${expected.amountMinor}, but its movements come to ${due}`);
  }
  return problems;
}
