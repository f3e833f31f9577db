import { errors, type Page } from "@playwright/test";

type Act = (...input: unknown[]) => Promise<void>;

/** Where each act takes its options. */
const ACTS = { click: 0, dblclick: 0, fill: 1 };

const LOOKS_ANEW_AFTER_MS = 15_000;

/**
 * Playwright keeps to the control that it has found, and waits for ever when a new screen has just come in front of it. From now
 * on each act of a journey looks for its control anew after a while, unless it has begun already.
 */
export function lookAnew(page: Page): void {
  const locators: Record<string, Act> = Object.getPrototypeOf(page.locator("html"));
  for (const [name, optionsAt] of Object.entries(ACTS)) {
    const act = locators[name]!;
    locators[name] = async function (this: unknown, ...input) {
      const options = { timeout: LOOKS_ANEW_AFTER_MS, ...(input[optionsAt] as object) };
      const isPatient = options.timeout === LOOKS_ANEW_AFTER_MS;
      for (;;) {
        try {
          return await act.call(this, ...input.slice(0, optionsAt), options);
        } catch (failure) {
          if (!isPatient || !(failure instanceof errors.TimeoutError) || failure.message.includes("performing")) throw failure;
        }
      }
    };
  }
}
