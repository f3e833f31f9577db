import { withTimeout } from "./write-attempts";

let savesUnderWay = 0;

/** The saves of all forms that are neither confirmed nor kept on this phone yet: whoever leaves the gym or signs out may lose them. */
export function countSavesUnderWay(): number {
  return savesUnderWay;
}

/** Counts a save until it has ended, or has taken so long that nobody waits for it any more. */
export function countSave<End>(save: Promise<End>): Promise<End> {
  savesUnderWay += 1;
  const isOver = () => {
    savesUnderWay -= 1;
  };
  withTimeout(save).then(isOver, isOver);
  return save;
}
