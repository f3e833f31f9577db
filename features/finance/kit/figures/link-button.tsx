import { InlineAction } from "@/ui/forms/inline-action";

/** A small action in the head of a panel. */
export function LinkButton({ label, onPress, disabled }: { label: string; onPress: () => void; disabled?: boolean }) {
  return <InlineAction label={label} onPress={onPress} disabled={disabled} />;
}
