/*
 * Pins the exact words of the sync bar and of the age label inside them. Each row of the first
 * table changes a few facts of one calm state, a complete copy synced 3 minutes ago on a connected
 * phone, so whatever a row leaves out stands as it does there. The instant is fixed and the gym's
 * time zone is set first, which keeps the ages and the date the same on each run.
 */
import { EMPTY_SNAPSHOT } from "@/data/local/readers";
import { setGymTimeZone } from "@/ui/text/gym-time-zone";
import { lastSyncedLabel } from "./last-synced-label";
import { type SyncLineFacts, syncLine } from "./sync-line";

const now = Date.parse("2031-03-07T06:30:00Z");
const minutesAgo = (minutes: number) => now - minutes * 60_000;
const copy = { hasSnapshot: true, cursor: "c", lastSyncedAtMs: minutesAgo(3), visitWindowStart: null, snapshotInProgress: false };
const calm: SyncLineFacts = { status: "up-to-date", snapshot: copy, connected: true, nowMs: now };

// 06:30 UTC is noon in Kolkata, so the copy of 48 hours earlier dates from noon on 5 March there.
beforeAll(() => setGymTimeZone("Asia/Kolkata"));

// The facts are merged one level deep: a row that gives a snapshot replaces the whole of it, hence
// the `...copy` in the half-way row.
test.each<{ rule: string; facts: Partial<SyncLineFacts>; line: string }>([
  { rule: "the age of the copy", facts: {}, line: "Last synced 3 min ago" },
  { rule: "the engine's own offline status adds nothing", facts: { status: "offline", connected: null }, line: "Last synced 3 min ago" },
  {
    rule: "offline with waiting and refused saves",
    facts: { connected: false, pending: 2, needsAttention: 1 },
    line: "Offline · Last synced 3 min ago · 2 to send · 1 needs attention",
  },
  { rule: "a first sync under way", facts: { snapshot: EMPTY_SNAPSHOT, syncing: true }, line: "Syncing… · downloading…" },
  {
    rule: "a first sync that has given up",
    facts: { snapshot: EMPTY_SNAPSHOT, status: "offline", pending: 0, needsAttention: 2 },
    line: "Nothing saved on this phone yet — press Sync to try again · 2 need attention",
  },
  {
    rule: "one that was given up half-way",
    facts: { snapshot: { ...copy, snapshotInProgress: true }, status: "offline" },
    line: "Saved only in part — press Sync to go on",
  },
  { rule: "a reset with a known loss", facts: { resetLoss: 1 }, line: "Saved data was reset — 1 unsent save may be lost" },
  { rule: "a reset with an unknown loss", facts: { status: "data-reset" }, line: "Saved data was reset — unsent saves may be lost" },
  { rule: "a running sync outranks the reset", facts: { status: "syncing", resetLoss: 3 }, line: "Syncing…" },
  { rule: "so does an ended session", facts: { status: "session-expired", resetLoss: 3 }, line: "Session expired — sign in again" },
  { rule: "a sync under way, before it tells its status", facts: { syncing: true }, line: "Syncing…" },
  { rule: "a copy that nobody has looked at yet", facts: { snapshot: null }, line: "Syncing…" },
])("$rule: $line", ({ facts, line }) => expect(syncLine({ ...calm, ...facts })).toBe(line));

// The rows sit on the edges: a time 5 seconds ahead is still "just now", 60,000 ms is the first
// full minute, and 1,439 minutes round down to 23 hours.
test.each([
  { at: now + 5000, label: "just now" },
  { at: now - 59_999, label: "just now" },
  { at: now - 60_000, label: "1 min ago" },
  { at: minutesAgo(60), label: "1 h ago" },
  { at: minutesAgo(24 * 60 - 1), label: "23 h ago" },
  { at: minutesAgo(48 * 60), label: "5 Mar" },
])("a copy of $at is of $label", ({ at, label }) => expect(lastSyncedLabel(at, now)).toBe(label));
