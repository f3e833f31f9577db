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
};

/** What leaves open whether something was saved. */
const UNCLEAR = /may (already )?have been|could not confirm|could not be reached|could not be (saved|recorded)\. Try again/i;

/** Fills a form and sends it; after an unclear answer staff press the button again, or leave. */
export async function sendPlain<Form>({ mark, notebook, random }: Worker, plain: PlainForm<Form>): Promise<void> {
  const mostPresses = random.between(1, 4);
  const { use, isReady = () => true, fill = [], press, isBusy, failure, trace } = plain;
  let isSaved = false;
  const page = await openForm(() =>
    use(() => {
      isSaved = true;
    }),
  );
  const ready = () => page.until((form) => isReady(form) && !isBusy(form));
  for (const hand of fill) {
    await ready();
    await page.act(hand);
  }
  await ready();

  notebook.begins(mark, trace);
  let told: Told = "unclear";
  for (let presses = 0; told === "unclear" && presses < mostPresses; presses += 1) {
    for (const hand of press) {
      await page.act(hand);
      await ready();
    }
    const words = failure(page.read());
    told = isSaved ? "recorded" : UNCLEAR.test(words) ? "unclear" : "refused";
    notebook.told(mark, told, words);
  }
  if (told === "unclear") notebook.told(mark, "given up");
  page.close();
}
