/** Whether the facts show what a save wants, or how often they do. */
export type IsThere<Facts> = (facts: Facts) => boolean | number;

/**
 * Whether a save of which nobody has heard is there after all. What was there before says nothing of it: an equal entry may be an older
 * one. Null where the facts could not be read: then nobody can tell.
 */
export function hasCome<Facts>(isThere: IsThere<Facts>, { before, newest }: { before: Facts | null; newest: Facts | null }): boolean {
  return before !== null && newest !== null && Number(isThere(newest)) > Number(isThere(before));
}
