export function randomBytes(count: number): Uint8Array {
  return crypto.getRandomValues(new Uint8Array(count));
}

/** Null where the platform has no source of UUIDs (a browser page that is not secure). */
export function randomUuid(): string | null {
  return typeof crypto.randomUUID === "function" ? crypto.randomUUID() : null;
}
