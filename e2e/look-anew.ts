import { errors, type Locator, type Page } from "@playwright/test";

type Act = (...input: unknown[]) => Promise<void>;

/** Where each act takes its options. */
const ACTS = { click: 0, dblclick: 0, fill: 1 };

const LOOKS_ANEW_AFTER_MS = 15_000;

/**
 * Playwright keeps to the control that it has found, and waits for ever when a new screen has just come in front of it. From now
 * on each act of a journey looks for its control anew after a while, unless it has begun already. A click whose control moved away
 * between the button's way down and its way up never reached it, which Playwright does not see either: it is made again.
 */
export function lookAnew(page: Page): void {
  const locators: Record<string, Act> = Object.getPrototypeOf(page.locator("html"));
  for (const [name, optionsAt] of Object.entries(ACTS)) {
    const act = locators[name]!;
    locators[name] = async function (this: Locator, ...input) {
      const options = { timeout: LOOKS_ANEW_AFTER_MS, ...(input[optionsAt] as object) };
      const isPatient = options.timeout === LOOKS_ANEW_AFTER_MS;
      const askPage = <Answer>(question: () => Answer) => (name === "click" ? this.page().evaluate(question).catch(noAnswer) : undefined);
      for (;;) {
        try {
          await askPage(watchClick);
          await act.call(this, ...input.slice(0, optionsAt), options);
          if (!(await askPage(isClickLost))) return;
        } catch (failure) {
          if (!isPatient || !(failure instanceof errors.TimeoutError) || failure.message.includes("performing")) throw failure;
        }
      }
    };
  }
}

/** The click has closed the page, or led to another one. */
const noAnswer = () => undefined;

type Watched = Window & { clickLost?: boolean };

function watchClick(): void {
  const watched: Watched = window;
  const isWatching = watched.clickLost !== undefined;
  watched.clickLost = false;
  if (isWatching) return;
  let control: Element | null = null;
  addEventListener("mousedown", ({ target }) => (control = (target as Element).closest("[role], button, input")), true);
  addEventListener("mouseup", ({ target }) => (watched.clickLost = control?.isConnected === true && !control.contains(target as Node)), true);
}

function isClickLost(): boolean {
  return (window as Watched).clickLost === true;
}
