import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import type { Trace, Worker } from "./errand";
import { openForm } from "./open-form";

type SingleWrite<Form> = {
  use: (host: FormHost) => Form;
  fill?: (form: Form) => unknown;
  press: (form: Form) => unknown;
  /** How the write stands, as the form shows it. */
  writing: (form: Form) => { pending: boolean; failure: { message: string } | null };
  trace: Trace;
};

/** Sends what goes out once and is never held for a retry: whoever is left unsure looks at the records. */
export async function sendOnce<Form>({ mark, notebook }: Worker, { use, fill, press, writing, trace }: SingleWrite<Form>): Promise<void> {
  let isSaved = false;
  const host = {
    onChanged() {
      isSaved = true;
      page.look();
    },
  };
  const page = await openForm(() => use(host));
  if (fill) await page.act(fill);
  notebook.begins(mark, trace);
  press(page.read());
  await page.until((form) => isSaved || writing(form).failure);
  const failure = writing(page.read()).failure?.message;
  // Without a request key the server refuses what the network has brought twice.
  const isUnclear = /^The result is unclear|already holds a record/.test(failure ?? "");
  notebook.told(mark, isSaved ? "recorded" : isUnclear ? "given up" : "refused", failure);
  page.close();
}
