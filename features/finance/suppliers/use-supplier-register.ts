/*
 * Runs the form that adds a supplier: the shared supplier form holds the draft, and `register`
 * checks the name and submits either a payload with its summary row or the problem to show.
 */
import { typedName } from "@/contracts/fields/typed-texts";
import type { PreparedWrite } from "@/features/finance/kit/attempt/attempt-form";
import type { Body, SupplierApi } from "./supplier-records";
import { useSupplierForm } from "./use-supplier-form";
import type { SupplierSection } from "./use-suppliers-section";

/** The sheet that holds the form. */
export const REGISTER_SUPPLIER = "register-supplier";

type SupplierName = Body<SupplierApi["suppliers"]["create"]>;

/**
 * One constant for all renders: `useSupplierForm` compares the draft with its blank by identity,
 * so a new object each time would make an untouched form look filled in.
 */
const NO_NAME: SupplierName = { name: "" };

export function useSupplierRegister(section: SupplierSection) {
  const { draft, submit, ...form } = useSupplierForm<SupplierName, SupplierName>({
    section,
    sheet: REGISTER_SUPPLIER,
    command: "supplier-register",
    blank: NO_NAME,
    send: ({ suppliers }, body) => suppliers.create(body),
  });
  return { ...form, draft, register: () => submit(prepareSupplier(draft)) };
}

function prepareSupplier(typed: SupplierName): PreparedWrite<SupplierName> {
  const name = typedName(typed.name);
  // Counts what `typedName` returns, not the raw text: 120 characters pass, 121 do not.
  if (!name || name.length > 120) return { problem: "Enter the supplier name, up to 120 characters." };
  return { payload: { name }, rows: [{ label: "Supplier", value: name }] };
}
