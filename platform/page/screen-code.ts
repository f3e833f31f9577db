/** On a phone the code of every screen is installed with the application. */
export function keepScreensLoadable(): void {}

/** Whether a screen cannot open before the network is back. */
export function useWaitingScreen(): boolean {
  return false;
}

/** Whether the code of a screen comes only when the screen is opened. */
export const fetchesScreens: boolean = false;

/** The path that the application was opened with. */
export const openedPath: string = "/";
