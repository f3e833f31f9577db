/*
 * Gives the browser an update interface in which nothing happens: the state is constant, a check
 * answers false, and fetching or restarting resolves at once.
 */
import type { AppUpdateState } from "./app-updates-type";

export type { AppUpdateState };

/** A page is as new as its last load. */
export const appUpdatesEnabled: boolean = false;

/**
 * One shared object, so each render gets the same reference.
 */
const NOTHING: AppUpdateState = {
  isChecking: false,
  isDownloading: false,
  isUpdateAvailable: false,
  isUpdatePending: false,
  currentlyRunning: { isEmbeddedLaunch: true },
};

export function useAppUpdateState(): AppUpdateState {
  return NOTHING;
}

export async function checkForAppUpdate(): Promise<boolean> {
  return false;
}

export async function fetchAppUpdate(): Promise<void> {}

export async function restartIntoAppUpdate(): Promise<void> {}
