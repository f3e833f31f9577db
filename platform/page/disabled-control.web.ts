import { type RefObject, useLayoutEffect } from "react";

/**
 * A browser takes the focus away from a button that is disabled while somebody works with it, and never gives it back. The state alone
 * is told here, which the drawing library can't do without disabling the button.
 */
export function useDisabledState(control: RefObject<unknown>, isDisabled: boolean): object {
  useLayoutEffect(() => {
    const element = control.current as Element | null;
    if (isDisabled) element?.setAttribute("aria-disabled", "true");
    else element?.removeAttribute("aria-disabled");
  });
  return {};
}
