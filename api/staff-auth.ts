/*
 * Turns the build's API address into a sign-in configuration or a named reason why sign-in is off,
 * once, while the module loads. The client is built from that result: its requests go through
 * sendHttp wrapped in serverAnswers, and the finished client is wrapped in cacheSession. With a
 * disabled configuration the client is null, so callers must cope with its absence; the reason can
 * be turned into a sentence for the screen.
 */
import { applicationConfig, buildSettings } from "@/platform/device/build-settings";
import { createAuthClient } from "@/platform/network/auth-client";
import type { AuthClient } from "@/platform/network/auth-client-types";
import { sendHttp } from "@/platform/network/http";
import { cacheSession } from "./cached-session";
import { serverAnswers } from "./server-answers";

export const staffAuthRoutePrefix = "/api/v1/auth";
export const staffSessionCookieName = "tovrek_session";
export const staffNativeOriginHeader = "expo-origin";
export const staffNativeOrigin = "tovrek://";

export type StaffAuthDisabledReason = "native-only" | "missing-api-url" | "invalid-api-url" | "insecure-api-url";

export type StaffAuthConfig = { enabled: true; apiOrigin: string; baseURL: string } | { enabled: false; reason: StaffAuthDisabledReason };

/**
 * The Record type makes the compiler demand a sentence for each reason that is added to the union.
 */
const DISABLED_MESSAGES: Record<StaffAuthDisabledReason, string> = {
  "native-only": "Live staff sign-in runs in the Android and iOS builds only.",
  "missing-api-url": "This build has no EXPO_PUBLIC_API_URL, so live staff sign-in is disabled. It never falls back to localhost.",
  "invalid-api-url": "EXPO_PUBLIC_API_URL is not a valid absolute URL, so live staff sign-in is disabled.",
  "insecure-api-url":
    "EXPO_PUBLIC_API_URL must use https for any remote host, so the staff session cookie is never sent in cleartext. Plain http is allowed only for a loopback development address.",
};

/** What this build's API address allows. A path, query or fragment of the setting is dropped. */
export function resolveStaffAuthConfig(apiUrl: string | null | undefined): StaffAuthConfig {
  const text = apiUrl?.trim();
  if (!text) return { enabled: false, reason: "missing-api-url" };
  let url: URL;
  try {
    url = new URL(text);
  } catch {
    return { enabled: false, reason: "invalid-api-url" };
  }
  // A setting like "localhost:3000" parses without an error, with "localhost:" as its protocol, so
  // it is this check that turns it away.
  if (url.protocol !== "http:" && url.protocol !== "https:") return { enabled: false, reason: "invalid-api-url" };
  if (url.protocol === "http:" && !isLoopbackHost(url.hostname)) return { enabled: false, reason: "insecure-api-url" };
  // The origin is scheme, host and any port other than the scheme's default, without a closing
  // slash, so the prefix can be joined directly.
  return { enabled: true, apiOrigin: url.origin, baseURL: url.origin + staffAuthRoutePrefix };
}

export function isLoopbackHost(host: string): boolean {
  // URL.hostname keeps the brackets around an IPv6 address, so "[::1]" must lose them before it is
  // compared.
  const name = host.toLowerCase().replace(/^\[/, "").replace(/\]$/, "");
  return name === "localhost" || name === "::1" || /^127(\.\d{1,3}){3}$/.test(name);
}

/** The sentence for a disabled sign-in; nothing for any other value. */
export function staffAuthDisabledMessage(reason: unknown): string | undefined {
  // hasOwn keeps inherited names such as "constructor" from passing as a reason.
  return typeof reason === "string" && Object.hasOwn(DISABLED_MESSAGES, reason) ? DISABLED_MESSAGES[reason as StaffAuthDisabledReason] : undefined;
}

/** The application's link scheme; the first one when several are configured. */
export function appScheme(configured: string | string[] | undefined = applicationConfig.scheme): string {
  return (Array.isArray(configured) ? configured[0] : configured) || "tovrek";
}

export const staffAuth = resolveStaffAuthConfig(buildSettings.apiUrl);

/** The client of the sign-in service; null when sign-in is disabled in this build. */
export const staffAuthClient: AuthClient | null = staffAuth.enabled
  ? cacheSession(createAuthClient({ baseURL: staffAuth.baseURL, scheme: appScheme(), send: serverAnswers(sendHttp) }))
  : null;
