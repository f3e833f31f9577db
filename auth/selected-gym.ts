import { useSyncExternalStore } from "react";

/** The gym that the staff member works in, for the whole application. It is never stored: a restart forgets it. */
let selectedBusinessId: string | null = null;

/** A gym whose choice was confirmed although unsent saves wait. It holds until the gym's scope is active or another gym is selected. */
let confirmedBusinessId: string | null = null;

const listeners = new Set<() => void>();

export function getSelectedBusinessId(): string | null {
  return selectedBusinessId;
}

export function setSelectedBusinessId(businessId: string): void {
  if (businessId !== confirmedBusinessId) confirmedBusinessId = null;
  change(businessId);
}

export function clearSelectedBusinessId(): void {
  confirmedBusinessId = null;
  change(null);
}

/** Listeners run inside the setter; gives the function that ends the subscription. */
export function subscribeSelectedBusinessId(listener: () => void): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

/** The candidate, else the selected gym, whichever the account may use. */
export function resolveBusinessId(candidate: string | null | undefined, allowed: readonly string[]): string | null {
  if (candidate && allowed.includes(candidate)) return candidate;
  return selectedBusinessId !== null && allowed.includes(selectedBusinessId) ? selectedBusinessId : null;
}

/** The gym named in the screen's route, else the selected one. */
export function useScreenBusinessId(routeBusinessId: unknown): string | null {
  const selected = useSyncExternalStore(subscribeSelectedBusinessId, getSelectedBusinessId, getSelectedBusinessId);
  return typeof routeBusinessId === "string" ? routeBusinessId : selected;
}

/** Call it before the gym is selected: the guard of the new gym's screens then lets the switch pass. */
export function noteConfirmedSwitch(businessId: string): void {
  confirmedBusinessId = businessId;
}

export function isSwitchConfirmed(businessId: string): boolean {
  return businessId === confirmedBusinessId;
}

/** For the moment at which the gym's scope has become the active one. */
export function endConfirmedSwitch(businessId: string): void {
  if (isSwitchConfirmed(businessId)) confirmedBusinessId = null;
}

function change(businessId: string | null): void {
  if (businessId === selectedBusinessId) return;
  selectedBusinessId = businessId;
  for (const listener of listeners) {
    try {
      listener();
    } catch {
      // One that fails must not keep the others from hearing of the change.
    }
  }
}
