type BackgroundOutcome = "success" | "failure";

/** A page does nothing once it is closed. */
export function defineBackgroundTask(_name: string, _run: () => Promise<BackgroundOutcome>): void {}

export async function mayRunInBackground(): Promise<boolean> {
  return false;
}

export async function registerBackgroundTask(_name: string, _minimumMinutes: number): Promise<void> {}
