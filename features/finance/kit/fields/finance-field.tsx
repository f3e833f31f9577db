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
  editable?: boolean;
  /** The Enter key; else it leads to the next field. */
  onSubmitEditing?: () => void;
  returnKeyType?: ReturnKeyTypeOptions;
};

/** One line of a finance form. Its form shows what is wrong with a `FieldError`. */
export function FinanceField({ keyboard, maxLength = 200, ...field }: FinanceFieldProps) {
  const { ref, ...enter } = useFieldOrder();
  return <Field ref={ref} {...(field.onSubmitEditing ? null : enter)} {...field} ground="panel" keyboardType={keyboard} maxLength={maxLength} />;
}
