/**
 * Everything that the application sends to the server, but reads, goes through here. Whoever shows what the server holds hears
 * when a save has ended, however it did: an unanswered one may have landed, and a refused one shows that something was out of date.
 */
type Listener = () => Promise<unknown> | undefined;

const listeners = new Set<Listener>();
let batches = 0;
let isOwed = false;
let saved = 0;
let reading: Promise<unknown> = Promise.resolve();

/** Calls that are no reads by their method, yet change nothing that anybody else shows. */
const CHANGES_NOTHING: ReadonlySet<string> = new Set([
  "announcements.preview",
  "attendanceVisits.previewCorrection",
  "attendanceVisits.previewReplacement",
  "attendanceVisits.resolvePass",
  "gymDisplay.refresh",
  "memberPasses.resolve",
  "members.search",
  "messageDrafts.draft",
]);

/** After so long a form says that the outcome is unclear, and whoever sent it looks for it in the lists. */
const GIVEN_UP_MS = 30_000;

export async function noteSave<Answer>(path: string, call: () => Promise<Answer>): Promise<Answer> {
  if (CHANGES_NOTHING.has(path)) return call();
  const timer = setTimeout(noteChange, GIVEN_UP_MS);
  try {
    const answer = await call();
    saved += 1;
    return answer;
  } finally {
    clearTimeout(timer);
    noteChange();
  }
}

/** How many saves the server has confirmed since the start. */
export function countSaved(): number {
  return saved;
}

/** Tells as a save does that what is shown is out of date, for a colleague's change that has come to light. */
export function noteChange(): void {
  isOwed = true;
  if (batches === 0) tellSaves();
}

/** The saves of a batch are told together at its end, and before where `work` calls the function that it is given. */
export async function asOneSave<Answer>(work: (tellNow: () => void) => Promise<Answer>): Promise<Answer> {
  batches += 1;
  try {
    return await work(tellSaves);
  } finally {
    batches -= 1;
    if (batches === 0) tellSaves();
  }
}

/** A listener that reads again gives the end of its read. The function that comes back removes it. */
export function subscribeSaves(listener: Listener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

const LONGEST_READ_MS = 3000;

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

function tellSaves(): void {
  if (!isOwed) return;
  isOwed = false;
  reading = Promise.allSettled([...listeners].map((listener) => listener()));
}
