/** On a phone the application is installed with all of its files. */
export function keepFilesOffline(): void {}

/** As above. */
export function keepFileOffline(_path: string): void {}
