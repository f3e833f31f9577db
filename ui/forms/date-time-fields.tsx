import { type ReactNode, type Ref, useRef } from "react";
import type { TextInputInstance } from "react-native";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { useIsLargeText } from "@/ui/text/text-scale";
import { Field } from "./field";

type Typed = { value: string; onChangeText: (text: string) => void; label?: string; spokenLabel?: string; placeholder?: string; hint?: string };

type DateTimeFieldsProps = {
  date: Typed & { ref?: Ref<TextInputInstance> };
  time: Typed;
  /** Marks both; what is wrong stands below or above them, at full width. */
  invalid?: boolean;
  disabled?: boolean;
  ground?: "background" | "panel";
  /** Enter in the last field. */
  onDone?: () => void;
};

/** A date and a time of the gym, typed side by side, or one below the other with large text. */
export function DateTimeFields({ date, time, invalid, disabled = false, ground, onDone }: DateTimeFieldsProps) {
  const timeInput = useRef<TextInputInstance>(null);
  const shared = {
    returnKeyType: "next",
    submitBehavior: "submit",
    editable: !disabled,
    ground,
  } as const;
  return (
    <SideBySide
      first={
        <Field
          {...shared}
          placeholder="2026-11-19"
          {...withLabel(date, "Date (YYYY-MM-DD)")}
          dateForm="YYYY-MM-DD"
          invalid={invalid}
          onSubmitEditing={() => timeInput.current?.focus()}
        />
      }
      second={
        <Field
          {...shared}
          placeholder="14:30"
          {...withLabel(time, "Time (HH:MM)")}
          ref={timeInput}
          dateForm="HH:MM"
          invalid={invalid}
          onSubmitEditing={onDone}
        />
      }
    />
  );
}

function withLabel({ label, ...typed }: Typed, usual: string) {
  return { ...typed, label: label ?? usual };
}

/** Two short fields on one line. */
export function SideBySide({ first, second }: { first: ReactNode; second: ReactNode }) {
  const isLargeText = useIsLargeText();
  const least = isLargeText ? "100%" : 132;
  // A label that wraps must not push its input below the other one.
  return (
    <WrapRow align="flex-end">
      <Share least={least}>{first}</Share>
      <Share least={least}>{second}</Share>
    </WrapRow>
  );
}
