import { createElement, useLayoutEffect } from "react";
import { createRoot } from "test-renderer";

export type OpenForm<Form> = {
  /** What the form shows now. */
  read: () => Form;
  /** Types or chooses something; the next act finds it drawn. */
  act: (hand: (form: Form) => unknown) => Promise<Form>;
  /** Waits until the form shows this. In an application that has ended it never comes. */
  until: (isSo: (form: Form) => unknown) => Promise<Form>;
  /** Looks again, when something beside the form has changed. */
  look: () => void;
  close: () => void;
};

/** Opens a form without its screen: its hook runs as it does there, and nothing is drawn. */
export async function openForm<Form>(useForm: () => Form): Promise<OpenForm<Form>> {
  let shown: { form: Form } | undefined;
  const watchers = new Set<() => void>();
  const look = () => {
    for (const watcher of [...watchers]) watcher();
  };
  const root = createRoot();
  const onDrawn = (form: Form) => {
    shown = { form };
    look();
  };
  root.render(createElement(Screen<Form>, { useForm, onDrawn }));
  // A long one takes more turns than a change.
  while (!shown) await drawn();
  const read = () => shown!.form;
  return {
    read,
    async act(hand) {
      hand(read());
      await drawn();
      return read();
    },
    until: (isSo) =>
      new Promise((resolve) => {
        const watcher = () => {
          if (!isSo(read())) return;
          watchers.delete(watcher);
          resolve(read());
        };
        watchers.add(watcher);
        watcher();
      }),
    look,
    close: () => root.unmount(),
  };
}

function Screen<Form>({ useForm, onDrawn }: { useForm: () => Form; onDrawn: (form: Form) => void }): null {
  const form = useForm();
  useLayoutEffect(() => onDrawn(form));
  return null;
}

/** A change is drawn, and its effects have run, in the turns that follow it. */
async function drawn(): Promise<void> {
  for (let turn = 0; turn < 3; turn += 1) await new Promise((resolve) => setImmediate(resolve));
}
