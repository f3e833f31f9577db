import { use, useId, useLayoutEffect, useSyncExternalStore } from "react";
import { BarPlaceContext, Revealed } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";

/** Whoever doesn't find what they have just saved would enter it once more. True also of the last save, should that have failed. */
const SAVED_COPY = "What was saved is recorded, even if it doesn't show here yet.";

/** All that are drawn, with the screen or sheet that each stands on: there they come from the top down. */
const sections = new Map<string, { place: unknown; isMissing: boolean }>();
const listeners = new Set<() => void>();

/** Stands above a section that may lack a save. The topmost one on a screen says it for all. */
export function MissingSave({ isMissing = false }: { isMissing?: boolean }) {
  const id = useId();
  const place = use(BarPlaceContext);
  useLayoutEffect(() => {
    sections.set(id, { place, isMissing });
    tellAll();
  }, [id, place, isMissing]);
  useLayoutEffect(
    () => () => {
      sections.delete(id);
      tellAll();
    },
    [id],
  );
  const isTopmost = useSyncExternalStore(subscribe, () => findTopmost(place) === id);
  return isTopmost ? (
    <Revealed place="beside">
      <StatusLine message={SAVED_COPY} />
    </Revealed>
  ) : null;
}

const findTopmost = (place: unknown) => [...sections].find(([, section]) => section.isMissing && section.place === place)?.[0];

function tellAll(): void {
  for (const listener of listeners) listener();
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}
