/*
 * Looks up the address of a legal page in the build settings and opens it; a missing or blank one
 * opens nothing, and a failed opening is swallowed.
 */
import { buildSettings } from "@/platform/device/build-settings";
import { openLink } from "@/platform/device/links";

export type LegalPage = "terms" | "privacy";

/** Null when this build names no such page. */
export function legalPageAddress(page: LegalPage): string | null {
  const setting = page === "terms" ? buildSettings.termsUrl : buildSettings.privacyUrl;
  return setting?.trim() || null;
}

export function openLegalPage(page: LegalPage): void {
  const address = legalPageAddress(page);
  if (address) void openLink(address).catch(() => undefined);
}
