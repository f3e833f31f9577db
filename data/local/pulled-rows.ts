/*
 * Turns pulled records, whose shape is not relied on, into rows for the pull to write. The fields
 * that SQL filters, sorts or joins by get columns of their own, while the payload keeps the whole
 * record as JSON. For a row that an unsent save holds, the pull stores the payload alone, and
 * upsertInto later builds the full row from it. A record without a usable id gives null, which the
 * pull passes over.
 */
import type { EntityTable } from "./schema";

/** The row that a pulled record makes: its id, and the other columns with their values. */
export type PulledRow = { table: EntityTable; id: string; columns: Record<string, string> };

type MemberTable = "membership_periods" | "access_approvals" | "payment_reports";
type SingleTable = "business_profile" | "plans" | "my_permissions";

/** Like the others, gives null for a record without an id, which is skipped. */
export function branchUpsert(record: unknown): PulledRow | null {
  const { id, name } = fieldsOf(record);
  return row("branches", id, { name: text(name), payload: JSON.stringify(record) });
}

/**
 * Lower case is made here because SQLite's own lower() changes ASCII letters alone: "Élodie" has
 * to be stored as "élodie" to match a query lowered in JavaScript.
 */
export function memberUpsert(record: unknown): PulledRow | null {
  const { id, displayName, memberNumber, phone, email, status } = fieldsOf(record);
  return row("members", id, {
    display_name: text(displayName),
    display_name_lower: text(displayName).toLowerCase(),
    member_number: text(memberNumber),
    phone: text(phone),
    email: text(email),
    email_lower: text(email).toLowerCase(),
    status: text(status),
    payload: JSON.stringify(record),
  });
}

export function visitUpsert(record: unknown): PulledRow | null {
  const { id, memberId, branchId, arrivedAt } = fieldsOf(record);
  return row("visits", id, { member_id: text(memberId), branch_id: text(branchId), arrived_at: text(arrivedAt), payload: JSON.stringify(record) });
}

export function collectionUpsert(table: MemberTable, record: unknown): PulledRow | null {
  const { id, memberId } = fieldsOf(record);
  return row(table, id, { member_id: text(memberId), payload: JSON.stringify(record) });
}

/** For records whose id stands elsewhere. */
export function singleUpsert(table: SingleTable, id: unknown, record: unknown): PulledRow | null {
  // An undefined record has no JSON text, so callers must leave it out, as the pull does with
  // plans that a page lacks.
  return row(table, id, { payload: JSON.stringify(record) });
}

/** The same row as the table's own function makes. */
export function upsertInto(table: EntityTable, id: string, record: unknown): PulledRow | null {
  // The id matters in the default case alone; the other tables take it from the record again.
  switch (table) {
    case "branches":
      return branchUpsert(record);
    case "members":
      return memberUpsert(record);
    case "visits":
      return visitUpsert(record);
    case "membership_periods":
    case "access_approvals":
    case "payment_reports":
      return collectionUpsert(table, record);
    default:
      return singleUpsert(table, id, record);
  }
}

/**
 * The pull keeps one SQL statement for each table, made from the first row's column names. Rows of
 * one table must therefore have the same columns in the same order, or values land in the wrong
 * ones.
 */
function row(table: EntityTable, id: unknown, columns: Record<string, string>): PulledRow | null {
  return typeof id === "string" && id ? { table, id, columns } : null;
}

function fieldsOf(record: unknown): Record<string, unknown> {
  return typeof record === "object" && record !== null ? (record as Record<string, unknown>) : {};
}

/**
 * Nothing is converted: the number 7 becomes "", not "7", though the payload still has it.
 */
function text(value: unknown): string {
  return typeof value === "string" ? value : "";
}
