/*
 * Draws one checkbox row for a power and takes its tick, its lock and its press from the shared
 * edits, so the row holds no state that could drift from the plan.
 */
import { CheckRow } from "@/ui/forms/check-row";
import type { Power } from "./permission-plan";
import type { PermissionEdits } from "./use-permission-edits";

type PowerTickProps = { label: string; power: Power; edits: PermissionEdits; scopeName: string };

/** One power at the chosen scope. */
export function PowerTick({ label, power, edits, scopeName }: PowerTickProps) {
  return (
    <CheckRow
      label={label}
      spokenLabel={`${label} — ${scopeName}`}
      detail={scopeName}
      checked={edits.isTicked(power)}
      disabled={edits.isApplying}
      onPress={() => edits.toggle(power)}
    />
  );
}
