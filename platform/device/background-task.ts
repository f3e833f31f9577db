import { BackgroundTaskResult, BackgroundTaskStatus, getStatusAsync, registerTaskAsync } from "expo-background-task";
import { defineTask, isTaskDefined } from "expo-task-manager";

type BackgroundOutcome = "success" | "failure";

/** Must run before the first screen loads, or a run started by the system finds no task. A second definition changes nothing. */
export function defineBackgroundTask(name: string, run: () => Promise<BackgroundOutcome>): void {
  if (isTaskDefined(name)) return;
  defineTask(name, async () => ((await run()) === "success" ? BackgroundTaskResult.Success : BackgroundTaskResult.Failed));
}

/** Whether the system lets the application work in the background at all. */
export async function mayRunInBackground(): Promise<boolean> {
  return (await getStatusAsync()) === BackgroundTaskStatus.Available;
}

export async function registerBackgroundTask(name: string, minimumMinutes: number): Promise<void> {
  await registerTaskAsync(name, { minimumInterval: minimumMinutes });
}
