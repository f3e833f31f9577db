import * as Crypto from "expo-crypto";

export function randomBytes(count: number): Uint8Array {
  return Crypto.getRandomBytes(count);
}

/** Null where the platform has no source of UUIDs (a browser page that is not secure). */
export function randomUuid(): string | null {
  return Crypto.randomUUID();
}
