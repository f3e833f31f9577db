/*
 * Gives and takes back grants for both kinds of powers; a Powers value carries whatever differs
 * between the two. Both writes run their checks before their single put, so a refusal leaves the
 * records as they were. Revoking keeps the grant and stamps it with who did it and when. Status is
 * not stored: grantAnswer derives it from revokedAt whenever a grant is handed back.
 */
import { randomUUID } from "node:crypto";
import type { GymCall } from "@/server/calls/call";
import { branches } from "@/server/records/gyms";
import { type Grant, isActive, staffAssignments } from "@/server/records/team/staff";
import type { RecordKind } from "@/server/store/record-kind";
import { refuse } from "@/server/store/refusal";

/** One of the two kinds of powers that the owner hands out. The name stands in the reasons, which callers read word for word. */
export type Powers<Capability extends string> = {
  kind: RecordKind<Grant>;
  name: "staff capability" | "finance capability";
  mayHold: (role: string, capability: Capability) => boolean;
};

/**
 * A null branchId asks for a grant at all branches, and then no branch is looked up.
 */
type Wanted<Capability> = { assignmentId: string; capability: Capability; branchId: string | null };

export function giveGrant<Capability extends string>(
  { records, assignment: owner, now }: GymCall,
  { kind, name, mayHold }: Powers<Capability>,
  { assignmentId, capability, branchId }: Wanted<Capability>,
) {
  const assignment = records.get(staffAssignments, assignmentId);
  if (!assignment || assignment.role === "owner" || !isActive(assignment, now)) refuse(404, "active non-owner staff assignment not found");
  if (!mayHold(assignment.role, capability)) refuse(409, "this staff tier cannot hold the requested capability");
  if (branchId !== null && records.need(branches, branchId, "branch not found").status !== "active") refuse(409, "target branch is deactivated");
  // Matches the exact branch, null included: an active grant for all branches does not stop the
  // same capability being given for one. Revoked grants do not count, so a right that was taken
  // can be given again.
  const held = records.where(kind, { assignmentId, capability, branchId, revokedAt: null });
  if (held.length > 0) refuse(409, `active ${name} grant already exists`);
  const given = { grantedByAssignmentId: owner.id, grantedAt: now, revokedByAssignmentId: null, revokedAt: null };
  return grantAnswer<Capability>(records.put(kind, { id: randomUUID(), assignmentId, capability, branchId, ...given }));
}

export function revokeGrant<Capability extends string>(
  { records, assignment: owner, now }: GymCall,
  { kind, name }: Powers<Capability>,
  { grantId }: { grantId: string },
) {
  const grant = records.need(kind, grantId, `${name} grant not found`);
  if (grant.revokedAt !== null) refuse(409, `${name} grant is already revoked`);
  return grantAnswer<Capability>(records.put(kind, { ...grant, revokedByAssignmentId: owner.id, revokedAt: now }));
}

export function grantAnswer<Capability extends string>(grant: Grant) {
  // The cast is for the type alone; nothing is checked here at run time.
  return { ...grant, capability: grant.capability as Capability, status: grant.revokedAt === null ? ("active" as const) : ("revoked" as const) };
}
