/*
 * Offers the given suppliers as a sideways row of choices that show names but select and report
 * ids, with a sentence instead when none is registered.
 */
import { Choices } from "@/ui/forms/choices";
import type { Supplier } from "./supplier-records";

type SupplierChoiceProps = { suppliers: readonly Pick<Supplier, "id" | "name">[]; selectedId: string; onSelect: (supplierId: string) => void };

export function SupplierChoice({ suppliers, selectedId, onSelect }: SupplierChoiceProps) {
  return (
    <Choices
      ground="panel"
      name="Supplier"
      sideways
      empty="No suppliers registered yet."
      options={suppliers.map(({ id, name }) => ({ value: id, label: name }))}
      selected={selectedId}
      onSelect={onSelect}
    />
  );
}
