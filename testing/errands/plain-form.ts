import type { SaveStatus } from "@/data/saves/send-attempt";
import type { Told, Trace, Worker } from "./errand";
import { openForm } from "./open-form";

type PlainForm<Form> = {
  use: (onSaved: () => void) => Form;
  /** Whether all is read that the next hand needs. */
  isReady?: (form: Form) => boolean;
  fill?: ((form: Form) => unknown)[];
  /** What the main button does; pressed again after an unclear answer. */
  press: ((form: Form) => unknown)[];
  isBusy: (form: Form) => boolean;
  /** The sentence about a save that failed. */
  failure: (form: Form) => string;
  trace: Trace;
  /** Its success is seen in the record alone. */
  endsSilently?: boolean;
  /** For what counts anew each time it is sent: nobody sends it again. */
  once?: boolean;
  /** What it does depends on what stands there when it is sent. */
  isAlone?: boolean;
};

/** Of a form that tells its outcome in one line. */
export const problemOf = ({ status }: { status: SaveStatus | null }) => (status?.tone === "danger" ? status.message : "");

/** What leaves open whether something was saved. */
const UNCLEAR = /may (already )?have been|could not (be )?confirm(ed)?|could not be reached|need a connection|could not be (saved|recorded|sent)\. Try again/i;

/** Fills a form and sends it; after an unclear answer staff press the button again, or leave. */
export async function sendPlain<Form>({ mark, notebook, random, meanwhile }: Worker, plain: PlainForm<Form>): Promise<void> {
  const { use, isReady = () => true, fill = [], press, isBusy, failure, trace, endsSilently = false, once, isAlone } = plain;
  const mostPresses = once ? 1 : random.between(1, 4);
  let isSaved = false;
  const page = await openForm(() =>
    use(() => {
      isSaved = true;
    }),
  );
  // Once it is saved the form goes, and stays as it is until then.
  const ready = () => page.until((form) => isSaved || (isReady(form) && !isBusy(form)));
  for (const hand of fill) {
    await ready();
    await page.act(hand);
  }
  await ready();
  if (!isAlone) await meanwhile();

  notebook.begins(mark, trace);
  let told: Told = "unclear";
  for (let presses = 0; told === "unclear" && presses < mostPresses; presses += 1) {
    for (const hand of press) {
      await page.act(hand);
      await ready();
    }
    const words = failure(page.read());
    told = UNCLEAR.test(words) ? "unclear" : words || !(isSaved || endsSilently) ? "refused" : "recorded";
    notebook.told(mark, told, words);
  }
  if (told === "unclear") notebook.told(mark, "given up");
  page.close();
}
