import { randomBytes } from "node:crypto";
import { sharedRecordKind } from "./record-kind";
import type { Store } from "./store";

type Secret = { id: string; value: string };

export const secrets = sharedRecordKind<Secret>("secrets");

/** A random secret of this installation, made when it is first needed and kept with the records. */
export function secretFor(store: Store, purpose: string): string {
  const known = store.collection(secrets, "").get(purpose);
  if (known) return known.value;
  const made = { id: purpose, value: randomBytes(32).toString("base64url") };
  store.write(() => store.put(secrets, "", made));
  return made.value;
}
