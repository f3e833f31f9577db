/*
 * Builds a modal dialog out of plain DOM nodes, outside React, and turns the way it ends into a
 * promise of a boolean. A click closes the dialog with the value of the pressed button; the close
 * event then takes the element away and settles the promise. Escape ends in that same event
 * without pressing a button, and so counts as a refusal.
 */
import type { ConfirmDialogOptions } from "./confirm-dialog-options";
import { isSecondTap } from "./double-tap";
import { addPageStyle } from "./page-style";

export type { ConfirmDialogOptions };

/** Follows the page's colour scheme, see `color-scheme.web.ts`. */
const STYLE = `
.tovrek-dialog { box-sizing: border-box; width: min(400px, calc(100vw - 32px)); max-height: calc(100dvh - 32px); overflow: auto; margin: auto; padding: 20px;
  border: 1px solid light-dark(#e2e8f0, #2a3850); border-radius: 16px; background: light-dark(#ffffff, #0f1626); color: light-dark(#0a0f1c, #e2e8f0);
  font: 1rem/1.5 Satoshi-Regular, system-ui, sans-serif; overflow-wrap: anywhere; }
.tovrek-dialog::backdrop { background: rgb(2 6 23 / 0.6); }
.tovrek-dialog h2 { margin: 0 0 8px; font: 1.125rem/1.4 Satoshi-Bold, system-ui, sans-serif; }
.tovrek-dialog p { margin: 0 0 20px; white-space: pre-line; }
.tovrek-dialog div { display: flex; flex-wrap: wrap; justify-content: flex-end; gap: 8px; }
.tovrek-dialog button { min-width: 88px; min-height: 44px; padding: 8px 16px; border: 1px solid light-dark(#64748b, #94a3b8); border-radius: 12px;
  background: transparent; color: inherit; font: 1rem/1.4 Satoshi-Medium, system-ui, sans-serif; cursor: pointer; }
.tovrek-dialog button:focus-visible { outline: 2px solid light-dark(#0e7490, #3dd6ff); outline-offset: 2px; }
.tovrek-dialog button.main { border-color: transparent; background: light-dark(#0a0f1c, #3dd6ff); color: light-dark(#ffffff, #0a0f1c); }
.tovrek-dialog button.destructive { border-color: transparent; background: light-dark(#b91c1c, #ff8a95); color: light-dark(#ffffff, #0a0f1c); }
`;

/**
 * Keeps the ids of two dialogs apart when both stand in the page, so that each is named by its own
 * title and message.
 */
let asked = 0;

/** Asks in a dialog of the page itself; true when the confirming button was chosen. It outlives the screen that opened it. */
export function confirmDialog({ title, message, confirmLabel, cancelLabel, destructive }: ConfirmDialogOptions): Promise<boolean> {
  addPageStyle("dialog", STYLE);
  const id = `tovrek-dialog-${++asked}`;
  const dialog = element("dialog", { class: "tovrek-dialog", role: "alertdialog", "aria-labelledby": `${id}-title`, "aria-describedby": `${id}-message` });
  const buttons = element("div", {});
  // The harmless button comes first, and with it the focus.
  if (cancelLabel) buttons.append(element("button", { type: "button", value: "" }, cancelLabel));
  buttons.append(element("button", { type: "button", value: "confirmed", class: destructive ? "destructive" : "main" }, confirmLabel));
  dialog.append(element("h2", { id: `${id}-title` }, title), element("p", { id: `${id}-message` }, message), buttons);

  return new Promise((resolve) => {
    // One listener serves both buttons. A tap in the gap between them has the row as its target
    // and closes nothing, but isSecondTap is asked first and so still hears of it.
    buttons.addEventListener("click", (tap) => {
      if (!isSecondTap(tap) && tap.target instanceof HTMLButtonElement) dialog.close(tap.target.value);
    });
    dialog.addEventListener("close", () => {
      dialog.remove();
      // Only the confirming button carries this value, so Cancel gives false.
      resolve(dialog.returnValue === "confirmed");
    });
    // The dialog must be in the document first: showModal throws on an element that is not.
    document.body.append(dialog);
    dialog.showModal();
  });
}

function element<Tag extends keyof HTMLElementTagNameMap>(tag: Tag, attributes: Record<string, string>, text = ""): HTMLElementTagNameMap[Tag] {
  const made = document.createElement(tag);
  for (const [name, value] of Object.entries(attributes)) made.setAttribute(name, value);
  // Set as text, so markup in a title or message is shown as typed.
  made.textContent = text;
  return made;
}
