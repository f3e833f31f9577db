import { totalByCurrency } from "@/features/finance/kit/figures/total-by-currency";
import type { CashCount, CashMovement, CashSession } from "@/server/records/cash";
import type { Payment } from "@/server/records/payments/payments";
import type { Clerk } from "./clerk";
import type { GymServer } from "./gym-server";

/** No report covers more; the week ends in it. */
const YEAR = { from: "2030-03-15", to: "2031-03-15" };

/** What the reports count as received, and what was confirmed. */
export type Collected = { reported: number; confirmed: number };

export async function readCollected(server: GymServer, owner: Clerk): Promise<Collected> {
  const [{ rows }, payments] = await Promise.all([apiOf(owner).financeReports.summary(YEAR), server.records<Payment>("payments")]);
  return { reported: sumOf(totalByCurrency(rows, ["collected", "undated_collections"])), confirmed: sumOf(payments) };
}

/** The week's confirmed payments stand in the reports, and each drawer expects what its movements come to. */
export async function compareReports(server: GymServer, owner: Clerk, before: Collected): Promise<string[]> {
  const problems: string[] = [];
  const now = await readCollected(server, owner);
  const [reported, confirmed] = [now.reported - before.reported, now.confirmed - before.confirmed];
  if (reported !== confirmed) problems.push(`the reports show ${reported} of new money, but ${confirmed} was confirmed`);

  const [sessions, counts, movements, shown] = await Promise.all([
    server.records<CashSession>("cashSessions"),
    server.records<CashCount>("cashCounts"),
    server.records<CashMovement>("cashMovements"),
    apiOf(owner).cashSessions.list(),
  ]);
  for (const { id, expected } of shown.sessions) {
    const baseline = counts.findLast(({ sessionId, purpose, state }) => sessionId === id && purpose === "baseline" && state === "completed");
    const start = baseline?.countedAmountMinor ?? sessions.find((session) => session.id === id)!.opening.amountMinor;
    const since = movements.filter(({ sessionId, recordedAt, correction }) => sessionId === id && !correction && recordedAt > (baseline?.startedAt ?? ""));
    const moved = sumOf(since.filter(({ direction }) => direction === "inflow")) - sumOf(since.filter(({ direction }) => direction === "outflow"));
    const due = start === null ? null : start + moved;
    if (expected.amountMinor !== due) problems.push(`drawer ${id} expects ${expected.amountMinor}, but its movements come to ${due}`);
  }
  return problems;
}

const apiOf = ({ desk }: Clerk) => desk.app.staffApi!.forBusiness(desk.scope.businessId);

function sumOf(amounts: readonly { amountMinor: number }[]): number {
  return amounts.reduce((sum, { amountMinor }) => sum + amountMinor, 0);
}
