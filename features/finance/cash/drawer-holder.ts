/* Who answers for the cash of a drawer. */

type Handover = { status: string; createdAt: string; incomingAssignmentId: string };

/** Of two settled handovers of the same moment, the one that the server lists first is the later one. */
export function cashHolderAssignmentId(session: { openedBy: string }, handovers: readonly Handover[]): string {
  const settled = handovers.filter(({ status }) => status === "complete" || status === "exceptional");
  const latest = settled.reduce<Handover | null>((last, handover) => (last && last.createdAt >= handover.createdAt ? last : handover), null);
  return latest?.incomingAssignmentId ?? session.openedBy;
}
