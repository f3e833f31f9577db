import { nameStaff } from "@/api/session-epoch";

let bindings: Promise<unknown> = Promise.resolve();

/** Binds the phone's copies to this account. Never fails. The database engine behind it is loaded only once somebody is signed in. */
export function bindAccount(accountId: unknown): Promise<unknown> {
  if (typeof accountId !== "string") return Promise.resolve();
  nameStaff(accountId);
  bindings = Promise.all([
    bindings,
    import("@/data/local/scopes/scope-wipes").then((engine) => engine.confirmOnlineSessionAccount(accountId)).catch(() => undefined),
  ]);
  return bindings;
}

/** A sign-out waits for it, or the binding would come back after the wipe. */
export function whenAccountBound(): Promise<unknown> {
  return bindings;
}
