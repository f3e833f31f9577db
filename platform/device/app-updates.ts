import * as Updates from "expo-updates";
import type { AppUpdateState } from "./app-updates-type";

export type { AppUpdateState };

/** Off in builds without an address for signed updates. */
export const appUpdatesEnabled: boolean = Updates.isEnabled;

export function useAppUpdateState(): AppUpdateState {
  return Updates.useUpdates();
}

/** Whether a newer update is there. */
export async function checkForAppUpdate(): Promise<boolean> {
  return (await Updates.checkForUpdateAsync()).isAvailable;
}

/** Downloads the update, which then waits for the next start. */
export async function fetchAppUpdate(): Promise<void> {
  await Updates.fetchUpdateAsync();
}

/** Starts the application anew with the newest downloaded update. */
export function restartIntoAppUpdate(): Promise<void> {
  return Updates.reloadAsync();
}
