/** On a phone the code of every screen is installed with the application. */
export function keepScreensLoadable(): void {}

/** Whether the screen of a path, which `load` brings, cannot open before the network is back. */
export function useWaitingScreen(_path: string, _load: (path: string) => Promise<void>): boolean {
  return false;
}

/** Whether the code of a screen comes only when the screen is opened. */
export const fetchesScreens: boolean = false;

/** The path that the application was opened with. */
export const openedPath: string = "/";
