/** Lets no other running copy of the application do work of this name meanwhile. A phone runs only one. */
export function aloneOnDevice<Result>(_name: string, work: () => Promise<Result>): Promise<Result> {
  return work();
}
