/** On a phone the application is installed with all of its files. */
export function keepFilesOffline(): void {}

export function noteFileOfWorker(_path: string): void {}
