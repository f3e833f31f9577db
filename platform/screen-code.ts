/** On a phone the code of every screen is installed with the application. */
export function keepScreensLoadable(): void {}

/** Whether a screen cannot open before the network is back. */
export function useWaitingScreen(): boolean {
  return false;
}

/** Loads code that must be there when the network goes. */
export function loadBeforeOffline(_load: () => void): void {}
