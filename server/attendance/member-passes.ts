/*
 * Issues and revokes member passes and keeps a history of both as events. A pass carries the id of
 * the event that issued it, which is how an event finds the present status of its pass. Both
 * writes first compare the newest event the caller knows with the stored one, then append their
 * own. The member's list and the notices page through the same events, newest first.
 */
import { randomUUID } from "node:crypto";
import { type GymCall, isDeskStaff, isOwnerOrAdmin } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { type MemberPassEvent, memberPassEvents, memberPasses, newToken, tokenHash } from "@/server/records/attendance/member-pass";
import { members } from "@/server/records/members/member";
import { staffName } from "@/server/records/team/staff-names";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";
import { refuseOtherAssignment } from "@/server/team/assignment-fence";
import { PASS_KEY_REUSED } from "./pass-scans";

export const memberPassesFamily = family("memberPasses", {
  list: {
    run: ({ records, now }, { memberId, cursor, limit }) => {
      records.need(members, memberId, "member not found");
      const { rows, nextCursor } = pageOf(records.where(memberPassEvents, { memberId }), { cursor, limit });
      // Looked up apart from the page, so that older pages tell the active pass too. There is one
      // at most, since issue refuses a second.
      const [active] = records.where(memberPasses, { memberId, status: "active" });
      return { events: rows.map((event) => eventAnswer(records, event)), active: active ? { passId: active.id } : null, nextCursor, serverNow: now };
    },
  },

  issue: {
    allow: isDeskStaff,
    // The token is told once: a repeated request gets the event alone.
    key: { field: "requestKey", reused: PASS_KEY_REUSED, remember: (answer) => ({ ...answer, token: null }) },
    run: (call, { memberId, expectedEventId, expectedAssignmentId }) => {
      const { records } = call;
      const member = records.need(members, memberId, "member not found");
      refuseOtherAssignment(call, expectedAssignmentId);
      // Comes before the check for an active pass, so a phone with an outdated history hears that
      // the history changed.
      refuseOtherHistory(records, memberId, expectedEventId);
      if (records.where(memberPasses, { memberId, status: "active" }).length > 0) refuse(409, "an active member pass already exists");
      // Only issuing asks this: the pass of an archived member can still be revoked.
      if (member.status === "archived") refuse(409, "member is archived");
      // The event comes first because the pass below takes over its id.
      const event = appendEvent(call, { memberId, action: "issue", previousPassId: null });
      // Only the hash is stored, so a lost token cannot be read back; the member needs a revoke
      // and a new issue.
      const token = newToken("tvkp1_");
      records.put(memberPasses, { id: event.id, memberId, tokenHash: tokenHash(token), status: "active" });
      return { event: eventAnswer(records, event), token };
    },
  },

  revoke: {
    allow: isDeskStaff,
    key: { field: "requestKey", reused: PASS_KEY_REUSED },
    run: (call, { memberId, action, passId, expectedEventId, expectedAssignmentId }) => {
      const { records } = call;
      if (action !== "revoke") refuse(400, "this call revokes passes only");
      const pass = records.need(memberPasses, passId, "member pass not found");
      if (pass.memberId !== memberId) refuse(404, "member pass not found");
      refuseOtherAssignment(call, expectedAssignmentId);
      refuseOtherHistory(records, memberId, expectedEventId);
      // Knowing the newest event is not enough: after an issue and a revoke, a caller who names
      // that revoke as newest but sends the old pass again gets this far.
      if (pass.status !== "active") refuse(409, "pass history changed");
      records.put(memberPasses, { ...pass, status: "revoked" });
      // No pass has the id of a revoke event, so its status is null; previousPassId names the pass
      // that ended.
      return { event: eventAnswer(records, appendEvent(call, { memberId, action, previousPassId: passId })), token: null };
    },
  },

  notices: {
    allow: isOwnerOrAdmin,
    run: ({ records, now }, page) => {
      const { rows, nextCursor } = pageOf(records.all(memberPassEvents), page);
      return { notices: rows.map((event) => noticeAnswer(records, event)), nextCursor, serverNow: now };
    },
  },
});

/** Whoever changes a pass has seen the newest event of that member. */
function refuseOtherHistory(records: Records, memberId: string, expectedEventId: string | null): void {
  // Relies on the records coming back in the order they were appended. A member without events
  // gives null, which is what the caller of a first issue must expect.
  const newest = records.where(memberPassEvents, { memberId }).at(-1)?.id ?? null;
  if (newest !== expectedEventId) refuse(409, "pass history changed");
}

function appendEvent({ records, assignment, now }: GymCall, change: Pick<MemberPassEvent, "memberId" | "action" | "previousPassId">): MemberPassEvent {
  // The actor's name is stored with the event, not looked up on reading.
  return records.put(memberPassEvents, {
    id: randomUUID(),
    ...change,
    actorAssignmentId: assignment.id,
    actorDisplayName: staffName(records, assignment),
    createdAt: now,
  });
}

/** The newest first. Events are only ever appended, so the last event of a page is a place that stays. */
function pageOf(events: MemberPassEvent[], { cursor, limit }: { cursor?: string; limit: number }) {
  const newestFirst = events.toReversed();
  // No match gives -1 + 1 = 0, so a missing or unknown cursor starts at the top. With events 1 to
  // 5 and limit 2, the first page is 5 and 4 with cursor 4; that sits at index 1, so the next page
  // starts at index 2 with 3 and 2. An event 6 added in between shifts both alike.
  const start = newestFirst.findIndex(({ id }) => id === cursor) + 1;
  const rows = newestFirst.slice(start, start + limit);
  return { rows, nextCursor: start + limit < newestFirst.length ? (rows.at(-1)?.id ?? null) : null };
}

function eventAnswer(records: Records, event: MemberPassEvent) {
  // The status is that of today: the issue event of a pass revoked since reads "revoked".
  return { ...event, status: records.get(memberPasses, event.id)?.status ?? null };
}

/**
 * The underscore takes previousPassId out of what is answered.
 */
function noticeAnswer(records: Records, { previousPassId: _, ...event }: MemberPassEvent) {
  const member = records.get(members, event.memberId);
  return { ...event, memberNumber: member?.memberNumber ?? "-", memberDisplayName: member?.displayName ?? "Unknown member" };
}
