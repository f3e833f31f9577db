import { HeldAttempt } from "@/features/finance/kit/attempt/attempt-form";
import type { SupplierWrite } from "./use-supplier-write";
import type { SupplierSection } from "./use-suppliers-section";

type HeldOutsideSheetProps<Payload> = { action: string; frame: SupplierWrite<Payload>["frame"]; section: SupplierSection; sheet: string };

/**
 * A held write once its sheet is closed; a refusal opens the form again, where it says why. While the sheet is open the form
 * itself holds the attempt: iOS shows no sheet that closes for a moment and comes back.
 */
export function HeldOutsideSheet<Payload>({ action, frame, section, sheet }: HeldOutsideSheetProps<Payload>) {
  const { onChanged, onRefresh } = frame.host;
  const reopen = () => {
    onRefresh?.();
    section.open(sheet);
  };
  return <HeldAttempt action={action} {...frame} host={{ onChanged, onRefresh: reopen }} />;
}
