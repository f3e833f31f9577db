/** As in `alone-on-device.ts`; each tab of a browser runs a copy, and all of them share its storage. */
export function aloneOnDevice<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
  return navigator.locks.request(`tovrek-gym ${name}`, work) as Promise<Result>;
}
