import { gymApi } from "@/api/gym-api";
import type { ApiClient } from "@/api/staff-api";
import type { MemberPassPage } from "@/features/members/record/member-record";

type PassAction = "issue" | "revoke";

export type PassRequest = { businessId: string; memberId: string; assignmentId: string; passes: MemberPassPage };

/** A new key for every press: what was changed meanwhile is refused by its fence. */
function newPassRequestKey(action: PassAction): string {
  return `pass-${action}-${Date.now()}-${Math.random().toString(36).slice(2, 8)}`;
}

type PassAnswer = Awaited<ReturnType<ApiClient["memberPasses"]["issue"]>>;

/** The newest event and the staff member's assignment fence the change, so that two desks with old copies cannot both succeed. */
export async function changePass({ businessId, memberId, assignmentId, passes }: PassRequest): Promise<PassAnswer> {
  const { memberPasses } = gymApi(businessId);
  const { active, events } = passes;
  const [newest] = events;
  const fence = { memberId, expectedAssignmentId: assignmentId };
  if (!active || !newest) return memberPasses.issue({ ...fence, expectedEventId: newest?.id ?? null, requestKey: newPassRequestKey("issue") });
  return memberPasses.revoke({ ...fence, action: "revoke", passId: active.passId, expectedEventId: newest.id, requestKey: newPassRequestKey("revoke") });
}

export function passButtonLabel({ active, events }: Pick<MemberPassPage, "active" | "events">): string {
  if (active) return "Revoke pass";
  return events.length > 0 ? "Issue new pass" : "Issue pass";
}
