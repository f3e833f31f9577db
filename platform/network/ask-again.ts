import { isInForeground, subscribeForeground } from "@/platform/device/application-state";
import { tellAnswered } from "./silent-connection";

/** Gives whether it got its answer. */
type Ask = () => Promise<boolean>;

const FIRST_PAUSE_MS = 2_000;
/** Staff have their screen back within half a minute, reading included. */
const LONGEST_PAUSE_MS = 25_000;

/** Whatever staff see that has failed or is out of date for want of an answer. Who has asked last stands last. */
const asks = new Set<Ask>();
let pauseMs = FIRST_PAUSE_MS;
let timer: ReturnType<typeof setTimeout> | undefined;
let stopHearingForeground: (() => void) | undefined;

/**
 * Has somebody ask again until it is answered, without a word from the phone's network, which is there while the server is away. One
 * of all asks at a time, after growing pauses, and its answer wakes the others. So what the server never answers costs two or three
 * requests a minute, and a screen in the background none. The function that comes back ends it.
 */
export function askUntilAnswered(ask: Ask): () => void {
  asks.add(ask);
  stopHearingForeground ??= subscribeForeground(begin);
  begin();
  return () => {
    asks.delete(ask);
    if (asks.size > 0) return;
    stopHearingForeground?.();
    stopHearingForeground = undefined;
    clearTimeout(timer);
  };
}

function begin(): void {
  pauseMs = FIRST_PAUSE_MS;
  wait();
}

function wait(): void {
  clearTimeout(timer);
  if (isInForeground()) timer = setTimeout(askNext, pauseMs);
}

function askNext(): void {
  const [next] = asks;
  if (!next) return;
  asks.delete(next);
  asks.add(next);
  // Over a dead connection this may take minutes, and the next one asks over another.
  void next().then((isAnswered) => isAnswered && tellAnswered());
  pauseMs = Math.min(2 * pauseMs, LONGEST_PAUSE_MS);
  wait();
}
