/** What the update service reports, as far as the application shows it. */
export type AppUpdateState = {
  isChecking: boolean;
  isDownloading: boolean;
  isUpdateAvailable: boolean;
  isUpdatePending: boolean;
  checkError?: Error;
  downloadError?: Error;
  /** From 0 to 1. */
  downloadProgress?: number;
  currentlyRunning: { isEmbeddedLaunch: boolean; updateId?: string; createdAt?: Date };
};
