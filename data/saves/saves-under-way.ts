import { getStaffShift } from "@/api/session-epoch";
import { withTimeout } from "./write-attempts";

const savesUnderWay = new Set<{ shift: number }>();

/** The saves of all forms that are neither confirmed nor kept on this phone yet: whoever leaves the gym or signs out may lose them. */
export function countSavesUnderWay(): number {
  return [...savesUnderWay].filter(({ shift }) => shift === getStaffShift()).length;
}

/** Counts a save until it has ended, or has taken so long that nobody waits for it any more. */
export function countSave<End>(save: Promise<End>): Promise<End> {
  const counted = { shift: getStaffShift() };
  savesUnderWay.add(counted);
  const isOver = () => savesUnderWay.delete(counted);
  withTimeout(save).then(isOver, isOver);
  return save;
}
