import { randomUUID } from "node:crypto";
import { type GymCall, isDeskStaff } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { sessions } from "@/server/records/accounts";
import { closeDisplay, type DisplayCloseReason, type GymDisplay, gymDisplays } from "@/server/records/attendance/gym-displays";
import { newToken, tokenHash } from "@/server/records/attendance/member-pass";
import { branches } from "@/server/records/gyms";
import { staffAssignments } from "@/server/records/team/staff";
import { refuse } from "@/server/store/refusal";
import { refuseOtherAssignment } from "@/server/team/assignment-fence";

/*
 * A display is open until staff close it, its branch is deactivated, or its opener signs out or loses access. One that stopped
 * asking for codes also makes way for the next: a crashed phone would block its branch for good.
 */

const CHALLENGE_MS = 60_000;
const REFRESH_AFTER_SECONDS = 30;
const LAPSE_MS = 60_000;

export const gymDisplayFamily = family("gymDisplay", {
  open: {
    allow: isDeskStaff,
    key: {
      field: "requestKey",
      remember: ({ display }) => ({ display, ...NO_CHALLENGE }),
      repeat: ({ display }, call) => {
        const opened = call.records.get(gymDisplays, display.displayId);
        // Any reason but that of an open display makes the phone start over under a new key.
        if (!opened || endOf(call, opened)) refuse(409, "this gym display has closed");
        return { display: displayAnswer(call, opened), ...NO_CHALLENGE };
      },
    },
    run: (call, { branchId, expectedAssignmentId }) => {
      const { records, assignment, now } = call;
      refuseOtherAssignment(call, expectedAssignmentId);
      if (records.get(branches, branchId)?.status !== "active") refuse(400, "invalid branch");
      for (const earlier of records.where(gymDisplays, { branchId, closedAt: null })) {
        const closeReason = endOf(call, earlier) ?? (hasLapsed(earlier, now) ? "opener_signed_out" : refuse(409, "gym display already open"));
        closeDisplay(records, earlier, { closeReason, closedAt: now });
      }
      const opening = { openedByAssignmentId: assignment.id, openedAt: now, closedAt: null, closeReason: null };
      return withNextChallenge(call, { id: randomUUID(), branchId, ...opening, challenges: [] });
    },
  },

  refresh: {
    allow: isDeskStaff,
    run: (call, { displayId, expectedAssignmentId }) => {
      const display = call.records.need(gymDisplays, displayId, "gym display not found");
      if (endOf(call, display)) refuse(404, "this gym display has closed");
      refuseOtherAssignment(call, expectedAssignmentId);
      return withNextChallenge(call, display);
    },
  },

  close: {
    allow: isDeskStaff,
    run: (call, { displayId, expectedAssignmentId }) => {
      const { records, now } = call;
      const display = records.need(gymDisplays, displayId, "gym display not found");
      refuseOtherAssignment(call, expectedAssignmentId);
      const closing = { closeReason: endOf(call, display) ?? "closed_by_staff", closedAt: now } as const;
      return { display: displayAnswer(call, display.closedAt === null ? closeDisplay(records, display, closing) : display), challenge: null };
    },
  },
});

const NO_CHALLENGE = { token: null, issuedAt: null, expiresAt: null, refreshAfterSeconds: REFRESH_AFTER_SECONDS };

/** Why the display has ended, also when nobody has written that down yet; null while it runs. */
function endOf({ records }: GymCall, { closeReason, openedByAssignmentId }: GymDisplay): DisplayCloseReason | null {
  if (closeReason) return closeReason;
  const opener = records.get(staffAssignments, openedByAssignmentId);
  if (!opener || opener.endedAt !== null) return "authority_lost";
  const isSignedIn = records.where(sessions, { userId: opener.accountId }).some(({ expiresAt }) => Date.parse(expiresAt) > Date.now());
  return isSignedIn ? null : "opener_signed_out";
}

function hasLapsed({ challenges }: GymDisplay, now: string): boolean {
  const [newest] = challenges;
  return newest === undefined || Date.parse(now) > Date.parse(newest.expiresAt) + LAPSE_MS;
}

/** The earlier code stays valid to its own end, so that a member who just scanned it is let in. */
function withNextChallenge(call: GymCall, display: GymDisplay) {
  const { records, now } = call;
  const token = newToken("tvkg1_");
  const expiresAt = new Date(Date.parse(now) + CHALLENGE_MS).toISOString();
  const stillValid = display.challenges.filter((challenge) => challenge.expiresAt > now);
  const next = records.put(gymDisplays, { ...display, challenges: [{ tokenHash: tokenHash(token), issuedAt: now, expiresAt }, ...stillValid] });
  return { display: displayAnswer(call, next), token, issuedAt: now, expiresAt, refreshAfterSeconds: REFRESH_AFTER_SECONDS };
}

function displayAnswer({ records, gym, now }: GymCall, { id, branchId, openedAt, closedAt, closeReason }: GymDisplay) {
  return {
    displayId: id,
    branchId,
    branchName: records.get(branches, branchId)?.name ?? "Unknown branch",
    gymName: gym.name,
    status: closedAt === null ? ("open" as const) : ("closed" as const),
    openedAt,
    closedAt,
    closeReason,
    serverNow: now,
  };
}
