import { createContext, use, useCallback, useRef } from "react";
import type { TextInputInstance } from "react-native";

/** The inputs that a form shows now. */
export const FieldOrder = createContext<Set<TextInputInstance> | null>(null);

/** Lets the Enter key lead from a form's field to the one below it, and put the keyboard away after the last: only a button sends money. */
export function useFieldOrder() {
  const inputs = use(FieldOrder);
  const own = useRef<TextInputInstance>(null);
  const ref = useCallback(
    (input: TextInputInstance) => {
      own.current = input;
      inputs?.add(input);
      return () => {
        own.current = null;
        inputs?.delete(input);
      };
    },
    [inputs],
  );
  const onSubmitEditing = () => {
    const topOf = (input: TextInputInstance | null) => input?.getBoundingClientRect().top ?? 0;
    const below = [...(inputs ?? [])].filter((input) => topOf(input) > topOf(own.current)).sort((one, other) => topOf(one) - topOf(other));
    if (below[0]) below[0].focus();
    else own.current?.blur();
  };
  return { ref, onSubmitEditing, submitBehavior: "submit" } as const;
}
