const DOUBLE_TAP_MS = 400;
const FINGER = 44;

/** What phones and browsers tell of a press. */
type Press = { pageX?: number; pageY?: number; timestamp?: number; timeStamp?: number; detail?: number; pointerType?: string };

let last = { x: 0, y: 0, at: Number.NEGATIVE_INFINITY };
let dialogClosedAt = Number.NEGATIVE_INFINITY;

/**
 * True for the second half of a double tap, which is not meant for what stands there by now. Place and time are those of the tap
 * itself: a busy phone handles it late. To be asked once for each press.
 */
export function isSecondTap({ pageX: x = 0, pageY: y = 0, timestamp, timeStamp, detail = 1, pointerType }: Press): boolean {
  // A key or a screen reader presses at no place.
  if (x === 0 && y === 0) return false;
  // Browsers count a mouse's clicks by the pace that its owner has set.
  if (pointerType === "mouse") return detail > 1;
  const at = timestamp ?? timeStamp ?? performance.now();
  const isNear = Math.hypot(x - last.x, y - last.y) < FINGER;
  const isSoon = at - last.at < DOUBLE_TAP_MS;
  last = { x, y, at };
  return (isNear && isSoon) || performance.now() - dialogClosedAt < DOUBLE_TAP_MS;
}

/** To be called when a dialog of the system has gone. Nobody here knows where the tap was that closed it, so none counts for a moment. */
export function noteDialogClosed(): void {
  dialogClosedAt = performance.now();
}
