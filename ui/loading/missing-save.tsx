import { use, useEffect } from "react";
import { BarPlaceContext } from "@/ui/blocks/pinned-bar";

/** Whoever doesn't find what they have just saved would enter it once more. True also of the last save, should that have failed. */
const SAVED_COPY = "What was saved is recorded, even if it doesn't show here yet.";

/** Stands in a section that may lack a save. Its screen or sheet says it once for all, at its end: there it moves nothing. */
export function MissingSave({ isMissing = false }: { isMissing?: boolean }) {
  const say = use(BarPlaceContext)?.say;
  useEffect(() => (isMissing ? say?.(SAVED_COPY) : undefined), [isMissing, say]);
  return null;
}
