import type { ComponentProps } from "react";
import { contractCurrencyDigits } from "@/contracts/fields/currency-digits";
import { Field } from "./field";

type MoneyFieldProps = Omit<ComponentProps<typeof Field>, "keyboardType" | "autoComplete" | "multiline" | "rows" | "secure"> & {
  /** Decides whether the keyboard has a decimal point. */
  currency: string;
};

/** A typed amount of money. Its form reads the text by the same currency. */
export function MoneyField({ currency, placeholder, ...field }: MoneyFieldProps) {
  const digits = contractCurrencyDigits(currency) ?? 2;
  const props = { ...field, placeholder: placeholder ?? (0).toFixed(digits) } as ComponentProps<typeof Field>;
  return <Field {...props} keyboardType={digits === 0 ? "number-pad" : "decimal-pad"} />;
}
