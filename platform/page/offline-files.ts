/** On a phone the application is installed with all of its files. */
export function keepFilesOffline(): void {}
