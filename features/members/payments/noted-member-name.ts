import { getStaffSessionEpoch } from "@/api/session-epoch";

let last: { epoch: number; memberId: string; name: string } | null = null;

/** Notes who is meant before the payment form opens. Its address holds the id alone, since browsers keep addresses. */
export function noteMemberName(memberId: string, name: string): void {
  last = { epoch: getStaffSessionEpoch(), memberId, name };
}

export function notedMemberName(memberId: string): string | null {
  return last?.epoch === getStaffSessionEpoch() && last.memberId === memberId ? last.name : null;
}
