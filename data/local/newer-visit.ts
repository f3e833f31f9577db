type VisitState = { checkedOutAt?: unknown; latestCorrectionId?: unknown };

/**
 * Whether the first of two states of one visit is the newer one, whichever came here last. Corrections are only ever added. One of
 * them may remove the check-out, which stays otherwise.
 */
export function isNewerVisit(visit: VisitState, other: VisitState): boolean {
  if ((visit.latestCorrectionId ?? null) !== (other.latestCorrectionId ?? null)) return !other.latestCorrectionId;
  return Boolean(visit.checkedOutAt) && !other.checkedOutAt;
}
