/** As in `device-lock.ts`: the phones of a trial are devices of their own, although they share a process. */
export function withDeviceLock<Result>(_name: string, work: () => Promise<Result>): Promise<Result> {
  return work();
}

export function withoutOthers<Result>(work: () => Promise<Result>): Promise<Result> {
  return work();
}
