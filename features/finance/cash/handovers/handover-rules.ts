import type { CashHandover, CashSession, CashStaff } from "@/features/finance/cash/cash-records";
import type { PreparedWrite } from "@/features/finance/kit/attempt/attempt-form";
import { parseRupeesToMinor } from "@/features/finance/kit/fields/parse-rupees";
import { formatDayOf } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";

/** Nobody hands the drawer over: an exceptional takeover. */
export const ABSENT = "";

/** An assignment id, `ABSENT`, or null while nothing was chosen. */
export type HandoverSides = { outgoing: string | null; incoming: string | null };

export type NewHandover = { outgoingAssignmentId: string | null; incomingAssignmentId: string };

export type HandoverAction =
  { action: "acknowledge"; side: "incoming" | "outgoing"; countedAmountMinor: number } | { action: "approve" | "cancel"; reason: string };

type SettledHandover = { status: string; createdAt: string; incomingAssignmentId: string };

/** Of two settled handovers of the same moment, the one that the server lists first is the later one. */
export function cashHolderAssignmentId(session: { openedBy: string }, handovers: readonly SettledHandover[]): string {
  const settled = handovers.filter(({ status }) => status === "complete" || status === "exceptional");
  const latest = settled.reduce<SettledHandover | null>((last, handover) => (last && last.createdAt >= handover.createdAt ? last : handover), null);
  return latest?.incomingAssignmentId ?? session.openedBy;
}

/** Who holds the drawer hands it over, unless somebody else was chosen or the holder is not on the staff any more. */
export function outgoingSide({ outgoing }: HandoverSides, holderId: string, staff: readonly CashStaff[]): string {
  return outgoing ?? (staff.some(({ assignmentId }) => assignmentId === holderId) ? holderId : ABSENT);
}

/** Nobody is offered for both sides. */
export function sideOptions(staff: readonly CashStaff[], otherSide: string | null): { value: string; label: string }[] {
  return staff
    .filter(({ assignmentId }) => assignmentId !== otherSide)
    .map(({ assignmentId, label, role }) => ({ value: assignmentId, label: `${label} (${role})` }));
}

export function checkHandoverStart(outgoing: string, incoming: string | null, { branch, currency }: CashSession): PreparedWrite<NewHandover> {
  if (!incoming) return { problem: "Choose the incoming staff member." };
  if (outgoing === incoming) return { problem: "Outgoing and incoming staff member must differ." };
  return {
    payload: { outgoingAssignmentId: outgoing || null, incomingAssignmentId: incoming },
    rows: [
      { label: "Session", value: `${branch.name} · ${currency}` },
      { label: "Outgoing", value: outgoing || "Absent — exceptional takeover" },
      { label: "Incoming", value: incoming },
    ],
  };
}

export const handoverRow = ({ createdAt }: CashHandover) => ({ label: "Handover", value: `Handover ${formatDayOf(createdAt)}` });

type HandoverRights = CashHandover["permissions"];

/** What a form began with stays beside what is offered since: the server says whether it still may be done. */
export function rightsOfForm(begun: HandoverRights, newest: HandoverRights): HandoverRights {
  return {
    acknowledgeOutgoing: begun.acknowledgeOutgoing || newest.acknowledgeOutgoing,
    // Offered once the own side is counted, for which the amount in the form was typed.
    acknowledgeIncoming: begun.acknowledgeIncoming || (newest.acknowledgeIncoming && !begun.acknowledgeOutgoing),
    approve: begun.approve || newest.approve,
    resolve: newest.resolve,
    cancel: begun.cancel || newest.cancel,
  };
}

export function sideToAcknowledge({ acknowledgeIncoming }: HandoverRights): "incoming" | "outgoing" {
  return acknowledgeIncoming ? "incoming" : "outgoing";
}

type Acknowledgement = { side: "incoming" | "outgoing"; amount: string; handover: CashHandover; currency: string };

export function checkAcknowledgement({ side, amount, handover, currency }: Acknowledgement): PreparedWrite<HandoverAction> {
  const countedAmountMinor = parseRupeesToMinor(amount, currency);
  if (countedAmountMinor === null) return { problem: "Enter your counted amount in rupees." };
  return {
    payload: { action: "acknowledge", side, countedAmountMinor },
    rows: [
      handoverRow(handover),
      { label: "Action", value: `Acknowledge (${side})` },
      { label: "Counted", value: formatMinorCurrency(countedAmountMinor, currency) },
    ],
  };
}

const REASONED = {
  approve: { label: "Approve exceptional takeover", missing: "Enter the reason for the exceptional takeover." },
  cancel: { label: "Cancel handover", missing: "Enter the cancellation reason." },
};

export function checkReasoned(action: "approve" | "cancel", typedReason: string, handover: CashHandover): PreparedWrite<HandoverAction> {
  const reason = typedReason.trim();
  const { label, missing } = REASONED[action];
  if (!reason) return { problem: missing };
  return { payload: { action, reason }, rows: [handoverRow(handover), { label: "Action", value: label }, { label: "Reason", value: reason }] };
}
