/*
 * Decides from the phone's synced copy whether a save may be queued without a network.
 * readOfflineWriteAccess finds the user's permission record and turns role and grants into one
 * scope per right; checkOfflineWriteAllowed then holds a kind of save and its branch against that
 * scope. Each right has a known flag beside it, which keeps "the copy says no" apart from "the
 * copy does not say". Only the first refuses a save, so a copy that is empty or can't be read
 * stops nobody.
 */
import type { PullStore } from "@/data/local/staff-db";
import { type OutboxKind, offlineKindOf } from "@/data/outbox/kinds/offline-kinds";

/** What the phone's copy says that the staff member may do without a network. The server decides again when a save is sent. */
export type OfflineWriteAccess = {
  assignmentId: string | null;
  /** Null when the copy holds no permission record; the known flags are then false. */
  role: string | null;
  homeBranchId: string | null;
  /**
   * Null when the branches could not be read or there is no permission record; an empty list when
   * the table was read and held none.
   */
  readableBranchIds: string[] | null;
  /**
   * While this is false the scope beside it says nothing, and the check lets the save pass.
   */
  checkInKnown: boolean;
  checkIn: CapabilityScope;
  retrospectiveKnown: boolean;
  retrospective: CapabilityScope;
  checkOutKnown: boolean;
  checkOut: CapabilityScope;
  reportPendingKnown: boolean;
  reportPending: CapabilityScope;
};

/** The branches at which something is allowed. */
export type CapabilityScope = { allowed: boolean; businessWide: boolean; branchIds: string[] };

export type OfflineWriteCheck = { ok: true } | { ok: false; message: string };

export const OFFLINE_CHECKIN_ROLES = ["owner", "admin", "reception"];

/** A save that may not be queued; the message is for the user. */
export class OfflineGateError extends Error {
  constructor(message: string) {
    super(message);
    this.name = "OfflineGateError";
  }
}

export const REPORT_PENDING_CAPABILITY = "finance.payment.report_pending";
/** A missing permission record never blocks a save. */
export function checkOfflineWriteAllowed(access: OfflineWriteAccess, kind: OutboxKind, branchId?: string | null): OfflineWriteCheck {
  const { right } = offlineKindOf(kind);
  // The flag is found by name, "checkOut" giving "checkOutKnown", so a new right needs both fields
  // in OfflineWriteAccess.
  if (right === "everybody" || !access[`${right.of}Known`]) return { ok: true };
  const { allowed, businessWide, branchIds } = access[right.of];
  if (!allowed) return { ok: false, message: right.denied };
  // An empty or absent branch passes once the right is held anywhere. With a grant at A only, a
  // save at A passes and one at B is refused.
  const isAllowedThere = right.atAnyBranch || businessWide || !branchId || branchIds.includes(branchId);
  return isAllowedThere ? { ok: true } : { ok: false, message: right.deniedAtBranch ?? right.denied };
}

/** The staff assignment that the copy was made for; sent along so that the server notices a change. */
export async function readLocalAssignmentId(store: PullStore): Promise<string | null> {
  // A failed query counts as no value, so the fallback below still gets its turn.
  const current = await store.queryFirst("SELECT value FROM sync_state WHERE key = 'current_assignment_id'").catch(() => null);
  if (typeof current?.value === "string" && current.value) return current.value;
  // Without a stored assignment the greatest id stands in, which makes the choice the same on each
  // call.
  const greatest = await store.queryFirst("SELECT id FROM my_permissions ORDER BY id DESC LIMIT 1").catch(() => null);
  return typeof greatest?.id === "string" ? greatest.id : null;
}

/** Never fails: whatever cannot be read counts as a missing record. */
export async function readOfflineWriteAccess(store: PullStore): Promise<OfflineWriteAccess> {
  try {
    const assignmentId = await readLocalAssignmentId(store);
    // Caught on its own, so that unreadable branches do not cost the permission record.
    const readableBranchIds = await readBranchIds(store).catch(() => null);
    const rows = await store.queryAll("SELECT id, payload FROM my_permissions");
    // A single record is taken even if its id differs from the assignment. Among several, none is
    // guessed: with "one" and "two" stored and "three" current, the record counts as missing.
    const own = rows.find(({ id }) => id === assignmentId) ?? (rows.length === 1 ? rows[0] : undefined);
    const record = own && recordOf(parse(own.payload));
    return record ? accessOf(record, assignmentId, readableBranchIds) : emptyAccess(assignmentId);
  } catch {
    // The assignment is given up as well, even if it had been read before the failure.
    return emptyAccess(null);
  }
}

function accessOf(record: Fields, assignmentId: string | null, readableBranchIds: string[] | null): OfflineWriteAccess {
  const role = textOrNull(record.role);
  const grants = grantsOf(record.staffCapabilities);
  const finance = recordOf(record.finance);
  // Roles are compared as exact text; an unfamiliar role is known but holds no check-in right.
  const isDeskStaff = role !== null && OFFLINE_CHECKIN_ROLES.includes(role);
  // A role that is not text leaves the first three rights unknown. Reports hang on the finance
  // part alone, so a trainer's record without one refuses a check-in but lets a cash report pass.
  return {
    assignmentId,
    role,
    homeBranchId: textOrNull(record.homeBranchId),
    readableBranchIds,
    checkInKnown: role !== null,
    checkIn: isDeskStaff ? { allowed: true, businessWide: false, branchIds: readableBranchIds ?? [] } : noCapability(),
    retrospectiveKnown: role !== null,
    retrospective: staffScope(role, grants, "attendance.retrospective"),
    checkOutKnown: role !== null,
    checkOut: staffScope(role, grants, "attendance.check_out"),
    reportPendingKnown: finance !== null,
    reportPending: finance ? financeReportScope(finance) : noCapability(),
  };
}

function emptyAccess(assignmentId: string | null): OfflineWriteAccess {
  return {
    assignmentId,
    role: null,
    homeBranchId: null,
    readableBranchIds: null,
    checkInKnown: false,
    checkIn: noCapability(),
    retrospectiveKnown: false,
    retrospective: noCapability(),
    checkOutKnown: false,
    checkOut: noCapability(),
    reportPendingKnown: false,
    reportPending: noCapability(),
  };
}

type Grant = { capability: string; branchId: string | null };

/** For the keys that begin with "attendance.", which admins and reception need a grant for. */
function staffScope(role: string | null, grants: Grant[], capability: string): CapabilityScope {
  // An owner is allowed before the grants are looked at, so an empty list takes nothing away.
  if (role === "owner") return everywhere();
  return role === "admin" || role === "reception" ? grantedScope(grants, capability) : noCapability();
}

function financeReportScope(finance: Fields): CapabilityScope {
  // Either sign of an owner is enough; ownerImplicit must be true itself, not merely truthy.
  if (finance.ownerImplicit === true || finance.role === "owner") return everywhere();
  return grantedScope(grantsOf(finance.grants), REPORT_PENDING_CAPABILITY);
}

/**
 * A null branch in a grant means all branches. Grants for "A" and null give businessWide true and
 * branchIds ["A"]; no matching grant gives no right at all.
 */
function grantedScope(grants: Grant[], capability: string): CapabilityScope {
  const branchIds = grants.filter((grant) => grant.capability === capability).map((grant) => grant.branchId);
  if (branchIds.length === 0) return noCapability();
  return { allowed: true, businessWide: branchIds.includes(null), branchIds: branchIds.filter((id) => id !== null) };
}

function everywhere(): CapabilityScope {
  return { allowed: true, businessWide: true, branchIds: [] };
}

function noCapability(): CapabilityScope {
  return { allowed: false, businessWide: false, branchIds: [] };
}

/**
 * Malformed grants are dropped one by one and the good ones still count; anything but a list
 * yields none.
 */
function grantsOf(value: unknown): Grant[] {
  return Array.isArray(value) ? value.filter(isStaffGrant) : [];
}

function isStaffGrant(value: unknown): value is Grant {
  const grant = recordOf(value);
  // The branch must be there, as text or as null. A grant that lacks it is dropped, so that it is
  // not mistaken for one that holds everywhere.
  return typeof grant?.capability === "string" && (grant.branchId === null || typeof grant.branchId === "string");
}

async function readBranchIds(store: PullStore): Promise<string[]> {
  return (await store.queryAll("SELECT id FROM branches")).map(({ id }) => id).filter((id) => typeof id === "string");
}

type Fields = Record<string, unknown>;

/**
 * Arrays and null are objects to typeof, so both are ruled out by hand.
 */
function recordOf(value: unknown): Fields | null {
  return typeof value === "object" && value !== null && !Array.isArray(value) ? (value as Fields) : null;
}

/**
 * Broken JSON becomes null and so a missing record, which leaves the assignment id in place
 * instead of failing the whole read.
 */
function parse(text: unknown): unknown {
  try {
    return typeof text === "string" ? JSON.parse(text) : null;
  } catch {
    return null;
  }
}

function textOrNull(value: unknown): string | null {
  return typeof value === "string" ? value : null;
}
