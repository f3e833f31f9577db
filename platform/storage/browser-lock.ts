/** Takes a lock that all tabs know by its name; gives the function that lets go of it. */
export function takeLock(name: string, options: LockOptions): Promise<() => Promise<void>> {
  return new Promise((taken, failed) => {
    const hold = navigator.locks.request(name, options, () => {
      return new Promise<void>((release) =>
        taken(async () => {
          release();
          await hold;
        }),
      );
    });
    hold.catch(failed);
  });
}
