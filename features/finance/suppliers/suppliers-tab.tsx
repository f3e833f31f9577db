/*
 * Lists the registered suppliers by name and opens a sheet to register another. The section holds
 * which sheet is open, so the button, the sheet and its closing all go through it, while the typed
 * name lives in the register hook.
 */
import { AttemptForm } from "@/features/finance/kit/attempt/attempt-form";
import { SendButton } from "@/features/finance/kit/attempt/send-button";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { FinanceSheet } from "@/features/finance/kit/records/finance-sheet";
import { RecordRows } from "@/features/finance/kit/records/record-rows";
import { ActionButton } from "@/ui/blocks/action-button";
import { Note } from "@/ui/text/note";
import { REGISTER_SUPPLIER, useSupplierRegister } from "./use-supplier-register";
import type { SupplierSection, SupplierTabProps } from "./use-suppliers-section";

export function SuppliersTab({ section, suppliers }: Pick<SupplierTabProps, "section" | "suppliers">) {
  // The sheet shows only while the section's open sheet is this very key, so opening a different
  // one hides it.
  return (
    <>
      <ActionButton label="Register a supplier" onPress={() => section.open(REGISTER_SUPPLIER)} />
      <FinanceSheet title="Register a supplier" visible={section.openSheet === REGISTER_SUPPLIER} onClose={section.close}>
        <SupplierRegister section={section} />
      </FinanceSheet>
      {suppliers.length === 0 ? <Note text="No suppliers registered yet." /> : <RecordRows records={suppliers} describe={({ name }) => ({ title: name })} />}
    </>
  );
}

function SupplierRegister({ section }: { section: SupplierSection }) {
  // The frame is spread into the form and register is run by its button, so draft and sending
  // share one hook call.
  const { draft, change, frame, register } = useSupplierRegister(section);
  return (
    <AttemptForm action="Register supplier" {...frame} button={<SendButton label="Register supplier" onPress={register} />}>
      <FinanceField label="Supplier name" maxLength={120} value={draft.name} onChangeText={(name) => change({ name })} />
    </AttemptForm>
  );
}
