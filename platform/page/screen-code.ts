/** On a phone the code of every screen is installed with the application. */
export function keepScreensLoadable(): void {}

/** Why the screen of a path, which `load` brings, does not open yet; null for one that is here. */
export function useWaitingScreen(_path: string, _load: (path: string) => Promise<boolean>): "network" | "new build" | null {
  return null;
}

/** Whether the code of a screen comes only when the screen is opened. */
export const fetchesScreens: boolean = false;

/** Ends when code that was asked for is gone, since a new build has replaced this one on the server. */
export function whenGone(): Promise<void> {
  return new Promise(() => undefined);
}

/** Loads the whole application again, at a path or where it stands. */
export async function loadAnew(_path?: string): Promise<void> {}

/** The path that the application was opened with. */
export const openedPath: string = "/";
