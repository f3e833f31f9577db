import { getStaffShift, nameStaff } from "@/api/session-epoch";
import { clearSelectedBusinessId } from "./selected-gym";

let bindings: Promise<unknown> = Promise.resolve();

/** Binds the phone's copies to this account. Never fails. The database engine behind it is loaded only once somebody is signed in. */
export function bindAccount(accountId: unknown): Promise<unknown> {
  if (typeof accountId !== "string") return Promise.resolve();
  nameAccount(accountId);
  bindings = Promise.all([
    bindings,
    import("@/data/local/scopes/scope-wipes").then((engine) => engine.confirmOnlineSessionAccount(accountId)).catch(() => undefined),
  ]);
  return bindings;
}

/** It is known who is signed in. Whoever comes after somebody else, whose session has run out, starts with a gym of their own. */
export function nameAccount(accountId: string): void {
  const shift = getStaffShift();
  nameStaff(accountId);
  if (shift !== getStaffShift()) clearSelectedBusinessId();
}

/** A sign-out waits for it, or the binding would come back after the wipe. */
export function whenAccountBound(): Promise<unknown> {
  return bindings;
}
