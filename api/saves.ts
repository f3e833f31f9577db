import { fieldsOf } from "./fields-of";
import { tellOfHeldSaves } from "./held-saves";
import { getStaffShift } from "./session-epoch";

/**
 * Everything that the application sends to the server, but reads, goes through here. Whoever shows what the server holds hears
 * when a save has ended, however it did: an unanswered one may have landed, and a refused one shows that something was out of date.
 */
type Listener = (since?: number) => Promise<unknown> | undefined;

/**
 * - saved: the server has confirmed what staff have just sent from here, and whatever is shown lacks it
 * - changed: anything else that may have made it old, also a save that waited on this phone
 */
type SaveNews = "saved" | "changed";

const listeners = new Set<Listener>();
let saved = 0;
/** The newest save that no screen shows by itself, and the one before it. */
let missing = { newest: 0, before: 0 };
let callsUnderWay = 0;
tellOfHeldSaves(() => callsUnderWay > 0);
let reading: Promise<unknown> = Promise.resolve();

/** After so long a form says that the outcome is unclear, and whoever sent it looks for it in the lists. */
const GIVEN_UP_MS = 30_000;

/** Sends a request that may change something, and tells its end to whoever shows what the server holds: at once, or with its batch. */
export async function noteSave<Answer>(call: () => Promise<Answer>, batch?: SaveBatch): Promise<Answer> {
  const note = (news: SaveNews) => (batch ? batch.note(news) : tellSaves(news));
  const timer = setTimeout(noteChange, GIVEN_UP_MS);
  let news: SaveNews = "changed";
  callsUnderWay += 1;
  try {
    const answer = await call();
    // Over plain HTTP a refusal is an answer too.
    if (fieldsOf(answer).ok !== false) news = "saved";
    return answer;
  } finally {
    clearTimeout(timer);
    callsUnderWay -= 1;
    note(news);
  }
}

/** How many saves of staff the server has confirmed since the start. */
export function countSaved(): number {
  return saved;
}

/** Whether what was read when staff had made so many saves may lack one of them. */
export function isMissing(shown: number): boolean {
  return missing.newest > shown;
}

/** A screen has taken over the answer of the newest save, or says itself that it is recorded: staff look for it nowhere else. */
export function noteShown(): void {
  missing.newest = missing.before;
}

/** Tells as a save does that what is shown is out of date, for a colleague's change that has come to light. */
export function noteChange(): void {
  tellSaves("changed");
}

/**
 * Tells that the newest data are wanted, as by a sync, which says nothing of what it doesn't copy: a colleague may have changed that. What
 * was asked for after `since`, by the monotonic clock, is new enough.
 */
export function noteOutdated(since: number): void {
  tellListeners(since);
}

/** Saves that go out with a client of the batch's own (see `gymApi`) and are told together. All others are told at once meanwhile. */
export class SaveBatch {
  private owed: SaveNews | null = null;

  /** The one in which it began: none of its saves goes out in the next one. */
  readonly shift = getStaffShift();

  /** A batch that staff do not wait for brings changes, never their own saves. */
  constructor(private readonly isAwaited = true) {}

  note(news: SaveNews): void {
    if (this.owed !== "saved") this.owed = this.isAwaited ? news : "changed";
  }

  tell(): void {
    const { owed } = this;
    this.owed = null;
    if (owed) tellSaves(owed);
  }
}

/** The requests that the work sends with the batch are told at its end, as one. */
export async function asOneSave<Answer>(work: (batch: SaveBatch) => Promise<Answer>, batch = new SaveBatch()): Promise<Answer> {
  try {
    return await work(batch);
  } finally {
    batch.tell();
  }
}

/** A listener that reads again gives the end of its read; only of a sync it hears `since` when (see `noteOutdated`). The function that comes back removes it. */
export function subscribeSaves(listener: Listener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** Nobody waits longer for the newest data: "Saved" is said by then, and that a section may still lack it. */
export const LONGEST_READ_MS = 3000;

/**
 * Completes when the screen in front has read again after the last save. "Saved" is said then, so that no old row stands there to be
 * pressed once more. A slow network holds it up for a moment only; at the desk nobody waits for it.
 */
export function whenRead(): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, LONGEST_READ_MS);
    void reading.then(() => {
      clearTimeout(timer);
      resolve();
    });
  });
}

function tellSaves(news: SaveNews): void {
  if (news === "saved") {
    saved += 1;
    missing = { newest: saved, before: missing.newest };
  }
  tellListeners();
}

function tellListeners(since?: number): void {
  reading = Promise.allSettled([...listeners].map((listener) => listener(since)));
}
