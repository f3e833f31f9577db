import { useState } from "react";
import type { PreparedWrite } from "@/features/finance/kit/attempt/attempt-form";
import type { Body, SupplierApi } from "./supplier-records";
import { useSupplierWrite } from "./use-supplier-write";
import type { SupplierSection } from "./use-suppliers-section";

/** The sheet that holds the form. */
export const REGISTER_SUPPLIER = "register-supplier";

export function useSupplierRegister({ context, hostOf }: SupplierSection) {
  const [name, setName] = useState("");
  const { frame, submit } = useSupplierWrite<SupplierName>({
    context,
    command: "supplier-register",
    host: hostOf(REGISTER_SUPPLIER),
    send: ({ suppliers }, body) => suppliers.create(body),
  });
  return { name, setName, frame, register: () => submit(prepareSupplier(name)) };
}

type SupplierName = Body<SupplierApi["suppliers"]["create"]>;

function prepareSupplier(typed: string): PreparedWrite<SupplierName> {
  const name = typed.trim();
  if (!name || name.length > 120) return { problem: "Enter the supplier name, up to 120 characters." };
  return { payload: { name }, rows: [{ label: "Supplier", value: name }] };
}
