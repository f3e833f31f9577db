import type { KeyboardTypeOptions, ReturnKeyTypeOptions } from "react-native";
import type { DateForm } from "@/ui/forms/date-separators";
import { Field } from "@/ui/forms/field";
import { useFieldOrder } from "./field-order";

type FinanceFieldProps = {
  label: string;
  value: string;
  onChangeText: (text: string) => void;
  placeholder?: string;
  /** "decimal-pad" for amounts. */
  keyboard?: KeyboardTypeOptions;
  dateForm?: DateForm;
  plainDigits?: boolean;
  hint?: string;
  maxLength?: number;
  /** A reference counts only as a whole: its form refuses one that is too long, and nothing is cut off. */
  isReference?: boolean;
  editable?: boolean;
  /** The Enter key; else it leads to the next field. */
  onSubmitEditing?: () => void;
  returnKeyType?: ReturnKeyTypeOptions;
};

/** One line of a finance form. Its form shows what is wrong with a `FieldError`. */
export function FinanceField({ keyboard, maxLength = 200, isReference = false, ...field }: FinanceFieldProps) {
  const { ref, ...enter } = useFieldOrder();
  return (
    <Field
      ref={ref}
      {...(field.onSubmitEditing ? null : enter)}
      {...field}
      ground="panel"
      keyboardType={keyboard}
      maxLength={isReference ? undefined : maxLength}
    />
  );
}
