import type { RefObject } from "react";

/** Properties that say of a control that it can't be pressed now. */
export function useDisabledState(_control: RefObject<unknown>, isDisabled: boolean): object {
  return { "aria-disabled": isDisabled };
}
