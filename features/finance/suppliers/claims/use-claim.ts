import { useSupplierForm } from "@/features/finance/suppliers/use-supplier-form";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { useBusinessToday } from "@/features/frame/use-business-today";
import { useHeld } from "@/ui/forms/use-held";
import { type ClaimDraft, type ExpenseClaimPayload, NEW_CLAIM, prepareClaim } from "./claim-record";

/** The sheet that holds the form. */
export const RECORD_CLAIM = "record-claim";

/** The claim being entered. It belongs to the tab: closing its sheet loses nothing. */
export function useClaim(section: SupplierSection) {
  const { currency, timeZone, openSheet } = section;
  const { submit, ...form } = useSupplierForm<ClaimDraft, ExpenseClaimPayload>({
    section,
    sheet: RECORD_CLAIM,
    command: "supplier-claim",
    blank: NEW_CLAIM,
    send: ({ claims }, body) => claims.create(body),
  });
  const { draft } = form;
  // Midnight changes no date that somebody has seen in the form.
  const today = useHeld(useBusinessToday(timeZone ?? "UTC"), openSheet === RECORD_CLAIM || draft !== NEW_CLAIM);
  return { ...form, currency, incurredOn: draft.incurredOn ?? today, record: () => submit(prepareClaim(draft, { currency, today })) };
}

export type ClaimEntry = ReturnType<typeof useClaim>;
