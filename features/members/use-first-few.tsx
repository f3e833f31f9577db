import { type ReactNode, useState } from "react";
import { ActionButton } from "@/ui/blocks/action-button";

const FEW = 5;

/**
 * Of a long list the first entries, and a button for the others: a record of many years stays short enough to find one's way.
 * A single entry more is not worth a tap. `what` names several of them.
 */
export function useFirstFew<Item>(items: readonly Item[], what: string): { shown: readonly Item[]; more: ReactNode } {
  const [isWhole, setIsWhole] = useState(false);
  if (isWhole || items.length <= FEW + 1) return { shown: items, more: null };
  const more = <ActionButton variant="quiet" label={`Show ${items.length - FEW} more ${what}`} onPress={() => setIsWhole(true)} />;
  return { shown: items.slice(0, FEW), more };
}
