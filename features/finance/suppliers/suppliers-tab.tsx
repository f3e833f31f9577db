import { useState } from "react";
import { AttemptForm, type PreparedWrite } from "@/features/finance/kit/attempt/attempt-form";
import { SendButton } from "@/features/finance/kit/attempt/send-button";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { FinanceSheet } from "@/features/finance/kit/records/finance-sheet";
import { RecordRows } from "@/features/finance/kit/records/record-rows";
import { ActionButton } from "@/ui/blocks/action-button";
import { ThemedText } from "@/ui/text/themed-text";
import type { Body, SupplierApi } from "./supplier-records";
import { useSupplierWrite } from "./use-supplier-write";
import type { SupplierSection, SupplierTabProps } from "./use-suppliers-section";

const SHEET = "register-supplier";

export function SuppliersTab({ section, suppliers }: Pick<SupplierTabProps, "section" | "suppliers">) {
  return (
    <>
      <ActionButton label="Register a supplier" onPress={() => section.open(SHEET)} />
      <FinanceSheet title="Register a supplier" visible={section.openSheet === SHEET} onClose={section.close}>
        <SupplierRegister section={section} />
      </FinanceSheet>
      {suppliers.length === 0 ? (
        <ThemedText kind="label" tone="muted">
          No suppliers registered yet.
        </ThemedText>
      ) : (
        <RecordRows records={suppliers} describe={({ name }) => ({ title: name })} />
      )}
    </>
  );
}

function SupplierRegister({ section: { context, hostOf } }: { section: SupplierSection }) {
  const [name, setName] = useState("");
  const { frame, submit } = useSupplierWrite<SupplierName>({
    context,
    command: "supplier-register",
    host: hostOf(SHEET),
    send: ({ suppliers }, body) => suppliers.create(body),
  });
  return (
    <AttemptForm action="Register supplier" {...frame} button={<SendButton label="Register supplier" onPress={() => submit(prepareSupplier(name))} />}>
      <FinanceField label="Supplier name" maxLength={120} value={name} onChangeText={setName} />
    </AttemptForm>
  );
}

type SupplierName = Body<SupplierApi["suppliers"]["create"]>;

function prepareSupplier(typed: string): PreparedWrite<SupplierName> {
  const name = typed.trim();
  if (!name || name.length > 120) return { problem: "Enter the supplier name, up to 120 characters." };
  return { payload: { name }, rows: [{ label: "Supplier", value: name }] };
}
