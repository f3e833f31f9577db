import type { STAFF_SYNC_TASK_NAME } from "@/data/local/sync/background-sync";
import { defineBackgroundTask } from "@/platform/device/background-task";

const TASK_NAME: typeof STAFF_SYNC_TASK_NAME = "tovrek-staff-sync";

// The system may start the application for this task alone, so the entry defines it first. The sync engine behind it is
// heavy and loads only when the task runs.
defineBackgroundTask(TASK_NAME, async () => {
  const { startSync } = await import("@/data/outbox/start-sync");
  startSync();
  const { runBackgroundSync } = await import("@/data/local/sync/background-sync");
  return runBackgroundSync();
});
