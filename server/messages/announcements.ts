/*
 * Handles announcements to members: previewing an audience, sending now or later, listing,
 * cancelling, and the owner's switch that lets reception send. An announcement is stored as
 * scheduled first and becomes sent through sendNow, whether at once or later. Since no timer does
 * this, list, cancel and a repeated send first call sendDueAnnouncements, and a new call that
 * shows or changes a status must do the same. The recipients are counted for the scheduled moment,
 * not for the moment of the call.
 */
import { type GymCall, isOwner, isOwnerOrAdmin } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { branches } from "@/server/records/gyms";
import { membershipPlans, planRevisions } from "@/server/records/members/membership-plan";
import { type Announcement, type Audience, announcementPermissions, announcements, audienceMembers } from "@/server/records/messages/announcement";
import { isActive, type StaffAssignment, staffAssignments } from "@/server/records/team/staff";
import { staffName } from "@/server/records/team/staff-names";
import { newestFirst } from "@/server/store/newest-first";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";

const LIST_MAX = 100;

export const announcementsFamily = family("announcements", {
  access: { run: (call) => ({ canSend: canSend(call) }) },

  preview: {
    allow: canSend,
    run: ({ records, gym, now }, { audience }) => {
      refuseLostAudience(records, audience);
      return { recipientCount: audienceMembers(records, audience, { instant: now, timezone: gym.timezone }).length };
    },
  },

  send: {
    allow: canSend,
    key: {
      field: "requestKey",
      space: "announcements.send",
      // A repeated send tells what has become of the announcement since.
      repeat: (sent, call) => {
        // Must run before the record is read, or a repeat after the scheduled time would still
        // answer that it waits.
        sendDueAnnouncements(call);
        // The answer is built from the stored record and not from the first reply, so it can say
        // sent or cancelled. The spread brings replayed as false, which is why true comes after
        // it.
        return { ...sendAnswer(call.records.need(announcements, sent.id, "announcement not found")), replayed: true };
      },
    },
    run: (call, { title, body, important, audience, scheduledAt }) => {
      const { records, now, assignment } = call;
      refuseLostAudience(records, audience);
      const written = { id: crypto.randomUUID(), title, body, important, audience, createdAt: now, senderAssignmentId: assignment.id };
      const waiting = {
        status: "scheduled" as const,
        scheduledAt: scheduledAt ? new Date(scheduledAt).toISOString() : now,
        resolvedAt: null,
        recipients: null,
        readCount: 0,
      };
      const announcement = records.put(announcements, { ...written, ...waiting });
      // A time that is already past is due as well, and then goes out within this same call.
      return sendAnswer(isDue(announcement, now) ? sendNow(call, announcement) : announcement);
    },
  },

  list: {
    run: (call) => {
      sendDueAnnouncements(call);
      // By the time at which they go or went out: what can still be cancelled stands above all that was sent since.
      const placeOf = ({ resolvedAt, scheduledAt, id }: Announcement) => ({ at: resolvedAt ?? scheduledAt, id });
      // The limit applies after ordering. A waiting announcement is placed by a time still to
      // come, ahead of those resolved up to now.
      const { rows } = newestFirst(call.records.all(announcements), placeOf, { limit: LIST_MAX });
      return { announcements: rows.map((announcement) => announcementAnswer(call.records, announcement)) };
    },
  },

  cancel: {
    allow: canSend,
    run: (call, { announcementId }) => {
      // Settles first whether the time has come. One that was due a second ago turns into sent
      // here, and the check below then refuses with 409.
      sendDueAnnouncements(call);
      const announcement = call.records.need(announcements, announcementId, "announcement not found");
      // Also refuses a second cancel, because the status is cancelled by then.
      if (announcement.status !== "scheduled") refuse(409, `the announcement was ${announcement.status} already`);
      call.records.put(announcements, { ...announcement, status: "cancelled", resolvedAt: call.now });
      return { announcementId, status: "cancelled" };
    },
  },

  permissions: {
    allow: isOwner,
    run: ({ records, now }) => ({
      permissions: records
        .all(staffAssignments)
        .filter((assignment) => isReception(assignment, now))
        .map(({ id }) => ({ assignmentId: id, canSend: isSwitchedOn(records, id) })),
    }),
  },

  setPermission: {
    allow: isOwner,
    run: ({ records, now }, { assignmentId, canSend }) => {
      const assignment = records.get(staffAssignments, assignmentId);
      // An unknown id, another role and an assignment that is no longer active get the same
      // answer.
      if (!assignment || !isReception(assignment, now)) refuse(404, "active reception member not found");
      records.put(announcementPermissions, { id: assignmentId, canSend });
      return { assignmentId, canSend };
    },
  },
});

/**
 * Owner and admin may always send, reception only with the switch on, and any other role not at
 * all. The role is read at each call, so a stored permission does nothing once the assignment has
 * another role.
 */
function canSend(call: GymCall): boolean {
  return isOwnerOrAdmin(call) || (call.assignment.role === "reception" && isSwitchedOn(call.records, call.assignment.id));
}

function isSwitchedOn(records: Records, assignmentId: string): boolean {
  // Without a record the answer is no, so new reception staff cannot send until the owner allows
  // it.
  return records.get(announcementPermissions, assignmentId)?.canSend ?? false;
}

function isReception(assignment: StaffAssignment, now: string): boolean {
  return assignment.role === "reception" && isActive(assignment, now);
}

/**
 * Throws when the branch or plan is not found or the branch is not active. The gym and expiring
 * audiences name no record that could be lost. It runs for preview and for a new send, and sendNow
 * does not ask again.
 */
function refuseLostAudience(records: Records, audience: Audience): void {
  // It may have been chosen before it closed.
  if (audience.kind === "branch" && records.need(branches, audience.branchId, "branch not found").status !== "active") refuse(400, "branch is deactivated");
  if (audience.kind === "plan") records.need(membershipPlans, audience.planId, "membership plan not found");
}

/**
 * Compares instants and not text, so the two times may be written differently. The exact scheduled
 * moment already counts as due.
 */
const isDue = ({ status, scheduledAt }: Announcement, now: string) => status === "scheduled" && Date.parse(scheduledAt) <= Date.parse(now);

/** Nothing runs in the background here: what has become due goes out before anybody can see that it waits. */
function sendDueAnnouncements(call: GymCall): void {
  for (const announcement of call.records.where(announcements, { status: "scheduled" })) {
    if (isDue(announcement, call.now)) sendNow(call, announcement);
  }
}

/**
 * Counts the audience as of the scheduled time. For one due on 5 March at 08:00 and first noticed
 * on 6 March, those who belonged on 5 March count, and the resolved time is 5 March too. It relies
 * on its callers to have checked isDue.
 */
function sendNow({ records, gym }: GymCall, announcement: Announcement): Announcement {
  const due = { instant: announcement.scheduledAt, timezone: gym.timezone };
  const recipients = { count: audienceMembers(records, announcement.audience, due).length };
  return records.put(announcements, { ...announcement, status: "sent", resolvedAt: announcement.scheduledAt, recipients });
}

/**
 * A count of null means that nothing has gone out, while 0 means that it went out and reached
 * nobody.
 */
function sendAnswer({ id, status, recipients }: Announcement) {
  return { id, status, recipientCount: recipients?.count ?? null, replayed: false };
}

/**
 * Takes recipients and delivery out before the spread, so the stored recipients object is not
 * passed on, only its count. An assignment that cannot be found gives a sender name of null.
 */
function announcementAnswer(records: Records, { recipients, delivery, ...announcement }: Announcement) {
  const sender = records.get(staffAssignments, announcement.senderAssignmentId);
  const count = recipients?.count ?? 0;
  return {
    ...announcement,
    audienceLabel: audienceLabel(records, announcement.audience),
    senderName: sender ? staffName(records, sender) : null,
    recipientCount: recipients?.count ?? null,
    // Nothing leaves this machine: what went out has arrived. Only important news also goes by e-mail.
    delivery: delivery ?? { push: allSent(count), email: allSent(announcement.important ? count : 0) },
  };
}

/**
 * With 120 recipients an important announcement shows 120 sent for both push and email, an
 * ordinary one 120 and 0.
 */
const allSent = (sent: number) => ({ sent, pending: 0, skipped: 0, failed: 0 });

function audienceLabel(records: Records, audience: Audience): string | null {
  switch (audience.kind) {
    case "gym":
      return "Everyone";
    case "branch":
      return records.get(branches, audience.branchId)?.name ?? null;
    case "plan":
      // The last stored revision gives the plan's present name. The first label serves a plan
      // without revisions, and null one that cannot be found.
      return records.where(planRevisions, { planId: audience.planId }).at(-1)?.label ?? records.get(membershipPlans, audience.planId)?.firstLabel ?? null;
    case "expiring":
      return audience.days === 1 ? "Ending within a day" : `Ending within ${audience.days} days`;
  }
}
