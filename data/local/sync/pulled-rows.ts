import { fieldsOf, textOf } from "@/api/fields-of";
import type { EntityTable } from "@/data/local/schema";

/** The row that a pulled record makes; `values` are in the order of the table's columns, the id first and the whole record last. */
export type PulledRow = { table: EntityTable; id: string; values: readonly string[] };

type ToRow = (record: unknown) => PulledRow | null;

const RECORD = ["id", "payload"];
const RECORD_OF_MEMBER = ["id", "member_id", "payload"];

const COLUMNS: Record<EntityTable, readonly string[]> = {
  business_profile: RECORD,
  branches: ["id", "name", "payload"],
  plans: RECORD,
  members: ["id", "display_name", "display_name_lower", "member_number", "phone", "email", "email_lower", "status", "payload"],
  membership_periods: RECORD_OF_MEMBER,
  access_approvals: RECORD_OF_MEMBER,
  visits: ["id", "member_id", "branch_id", "arrived_at", "payload"],
  my_permissions: RECORD,
  payment_reports: RECORD_OF_MEMBER,
};

const statements = new Map<string, string>();

/** The same text each time, so that the database parses it once. A record that is there already costs no writing. */
export function upsertStatement(table: EntityTable, rowCount: number): string {
  const name = `${table} ${rowCount}`;
  let statement = statements.get(name);
  if (!statement) {
    const columns = COLUMNS[table];
    const places = Array(rowCount).fill(`(${columns.map(() => "?").join(", ")})`);
    const updates = columns.slice(1).map((column) => `${column} = excluded.${column}`);
    statement = `INSERT INTO ${table} (${columns.join(", ")}) VALUES ${places.join(", ")}
      ON CONFLICT(id) DO UPDATE SET ${updates.join(", ")} WHERE payload <> excluded.payload`;
    statements.set(name, statement);
  }
  return statement;
}

/** Like the others, gives null for a record without an id, which is skipped. */
export function branchUpsert(record: unknown): PulledRow | null {
  const { id, name } = fieldsOf(record);
  return row("branches", [id, textOf(name), JSON.stringify(record)]);
}

export function memberUpsert(record: unknown): PulledRow | null {
  const { id, displayName, memberNumber, phone, email, status } = fieldsOf(record);
  const [name, address] = [textOf(displayName), textOf(email)];
  const copied = [name, name.toLowerCase(), textOf(memberNumber), textOf(phone), address, address.toLowerCase(), textOf(status)] as const;
  return row("members", [id, ...copied, JSON.stringify(record)]);
}

export function visitUpsert(record: unknown): PulledRow | null {
  const { id, memberId, branchId, arrivedAt } = fieldsOf(record);
  return row("visits", [id, textOf(memberId), textOf(branchId), textOf(arrivedAt), JSON.stringify(record)]);
}

export function collectionUpsert(table: "membership_periods" | "access_approvals" | "payment_reports"): ToRow {
  return (record) => {
    const { id, memberId } = fieldsOf(record);
    return row(table, [id, textOf(memberId), JSON.stringify(record)]);
  };
}

/** For records whose id stands elsewhere. */
export function singleUpsert(table: "business_profile" | "plans" | "my_permissions", id: string): ToRow {
  return (record) => row(table, [id, JSON.stringify(record)]);
}

/** The table's own one of these. */
export function upsertInto(table: EntityTable, id: string): ToRow {
  switch (table) {
    case "branches":
      return branchUpsert;
    case "members":
      return memberUpsert;
    case "visits":
      return visitUpsert;
    case "membership_periods":
    case "access_approvals":
    case "payment_reports":
      return collectionUpsert(table);
    default:
      return singleUpsert(table, id);
  }
}

function row(table: EntityTable, values: [id: unknown, ...others: string[]]): PulledRow | null {
  const [id] = values;
  return typeof id === "string" && id ? { table, id, values: values as string[] } : null;
}
