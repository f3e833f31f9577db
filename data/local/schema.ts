/** The tables that pulls fill, in the order in which a reset clears them. */
export const ENTITY_TABLES = [
  "business_profile",
  "branches",
  "plans",
  "members",
  "membership_periods",
  "access_approvals",
  "visits",
  "my_permissions",
  "payment_reports",
] as const;

export type EntityTable = (typeof ENTITY_TABLES)[number];

export const SYNC_STATE_KEYS = {
  cursor: "cursor",
  lastSyncedAt: "last_synced_at",
  visitWindowStart: "visit_window_start",
  /** Only its presence counts: the copy lacks pages of a snapshot that has begun. */
  snapshotInProgress: "snapshot_in_progress",
  currentAssignmentId: "current_assignment_id",
} as const;

export type SyncStateKey = (typeof SYNC_STATE_KEYS)[keyof typeof SYNC_STATE_KEYS];

const TABLE_OF_TOMBSTONE = new Map<string, EntityTable>([
  ["member", "members"],
  ["branch", "branches"],
  ["membershipPeriod", "membership_periods"],
  ["accessApproval", "access_approvals"],
  ["visit", "visits"],
  ["paymentReport", "payment_reports"],
]);

export const TOMBSTONE_ENTITIES: readonly string[] = [...TABLE_OF_TOMBSTONE.keys()];

export function tombstoneTable(entity: unknown): EntityTable | null {
  return TABLE_OF_TOMBSTONE.get(entity as string) ?? null;
}

const recordsOfMember = (table: string) =>
  `CREATE TABLE IF NOT EXISTS ${table} (id TEXT NOT NULL PRIMARY KEY, member_id TEXT NOT NULL DEFAULT '', payload TEXT NOT NULL)`;

/** Step n brings a database from version n - 1 to version n. Steps that phones have run are never changed: add one. */
export const MIGRATIONS: readonly (readonly string[])[] = [
  [
    "CREATE TABLE IF NOT EXISTS schema_version (version INTEGER NOT NULL PRIMARY KEY)",
    "CREATE TABLE IF NOT EXISTS sync_state (key TEXT NOT NULL PRIMARY KEY, value TEXT NOT NULL)",
    "CREATE TABLE IF NOT EXISTS pending_local_ids (table_name TEXT NOT NULL, row_id TEXT NOT NULL, PRIMARY KEY (table_name, row_id))",
    "CREATE TABLE IF NOT EXISTS business_profile (id TEXT NOT NULL PRIMARY KEY, payload TEXT NOT NULL)",
    "CREATE TABLE IF NOT EXISTS branches (id TEXT NOT NULL PRIMARY KEY, name TEXT NOT NULL, payload TEXT NOT NULL)",
    "CREATE TABLE IF NOT EXISTS plans (id TEXT NOT NULL PRIMARY KEY, payload TEXT NOT NULL)",
    `CREATE TABLE IF NOT EXISTS members (
      id TEXT NOT NULL PRIMARY KEY,
      display_name TEXT NOT NULL DEFAULT '',
      display_name_lower TEXT NOT NULL DEFAULT '',
      member_number TEXT NOT NULL DEFAULT '',
      phone TEXT NOT NULL DEFAULT '',
      email TEXT NOT NULL DEFAULT '',
      email_lower TEXT NOT NULL DEFAULT '',
      status TEXT NOT NULL DEFAULT '',
      payload TEXT NOT NULL
    )`,
    "CREATE INDEX IF NOT EXISTS idx_members_number ON members (member_number)",
    "CREATE INDEX IF NOT EXISTS idx_members_name ON members (display_name_lower)",
    recordsOfMember("membership_periods"),
    "CREATE INDEX IF NOT EXISTS idx_periods_member ON membership_periods (member_id)",
    recordsOfMember("access_approvals"),
    "CREATE INDEX IF NOT EXISTS idx_approvals_member ON access_approvals (member_id)",
    `CREATE TABLE IF NOT EXISTS visits (
      id TEXT NOT NULL PRIMARY KEY,
      member_id TEXT NOT NULL DEFAULT '',
      branch_id TEXT NOT NULL DEFAULT '',
      arrived_at TEXT NOT NULL DEFAULT '',
      payload TEXT NOT NULL
    )`,
    "CREATE INDEX IF NOT EXISTS idx_visits_member ON visits (member_id)",
    "CREATE INDEX IF NOT EXISTS idx_visits_branch_arrived ON visits (branch_id, arrived_at)",
    "CREATE TABLE IF NOT EXISTS my_permissions (id TEXT NOT NULL PRIMARY KEY, payload TEXT NOT NULL)",
    recordsOfMember("payment_reports"),
    "CREATE INDEX IF NOT EXISTS idx_reports_member ON payment_reports (member_id)",
  ],
  [
    `CREATE TABLE IF NOT EXISTS outbox (
      id TEXT NOT NULL PRIMARY KEY,
      kind TEXT NOT NULL,
      payload TEXT NOT NULL,
      occurred_at TEXT NOT NULL,
      created_at INTEGER NOT NULL,
      attempts INTEGER NOT NULL DEFAULT 0,
      state TEXT NOT NULL DEFAULT 'pending',
      last_error TEXT NOT NULL DEFAULT '',
      server_ref TEXT NOT NULL DEFAULT ''
    )`,
    "CREATE INDEX IF NOT EXISTS idx_outbox_state_created ON outbox (state, created_at, id)",
  ],
];

export const LOCAL_SCHEMA_VERSION = MIGRATIONS.length;

/** In SQL, so that the database knows these expressions again in its index. */
const ofRecord = (path: string) => `CASE WHEN json_valid(payload) THEN payload ->> '$.${path}' END`;

/** What members are chosen by and have no column for. */
export const MEMBER_FACTS = {
  homeBranchId: ofRecord("homeBranchId"),
  state: ofRecord("membership.state"),
  startDate: ofRecord("membership.startDate"),
  lastValidDate: ofRecord("membership.lastValidDate"),
};

/**
 * Belongs to no version: every copy has it while it is complete. Without it the same lists only take longer. Phones keep the one that
 * they have: with other facts it needs another name, and a step above that drops the old one.
 */
export const MEMBERS_INDEX = {
  make: `CREATE INDEX IF NOT EXISTS idx_members_chosen ON members (member_number, id, status, ${Object.values(MEMBER_FACTS).join(", ")})`,
  drop: "DROP INDEX IF EXISTS idx_members_chosen",
};
