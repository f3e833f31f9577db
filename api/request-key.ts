import { randomUuid } from "@/platform/device/random";

/**
 * Names one write, so that the server applies it at most once however often it is sent: the prefix, a hyphen and a UUID.
 * Never fails; without a source of UUIDs the key is made of the time and chance.
 */
export function newRequestKey(prefix: string): string {
  return `${prefix}-${uuidFrom(randomUuid) ?? uuidFrom(() => globalThis.crypto.randomUUID()) ?? timeBasedId()}`;
}

function uuidFrom(source: () => unknown): string | null {
  try {
    const uuid = source();
    return typeof uuid === "string" && uuid ? uuid : null;
  } catch {
    return null;
  }
}

function timeBasedId(): string {
  return `${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10)}`;
}
