import { buildSettings } from "@/platform/device/build-settings";

/** The public web site that opens a chat. */
export const WHATSAPP_CHAT_BASE = (buildSettings.chatOrigin || "https://wa.me").replace(/\/+$/, "");

/** The digits by which a chat is found, or null for a phone that has none. A national number of ten digits gets the country's code. */
export function toWhatsappDigits(phone: string | null | undefined, countryCode = "91"): string | null {
  const written = phone?.trim();
  if (!written || /[a-z]/i.test(written)) return null;
  const isInternational = /^(?:\+|00\d)/.test(written);
  const digits = written.replace(/^(?:\+|00(?=\d))/, "").replace(/\D/g, "");
  if (isInternational) return hasChatLength(digits) ? digits : null;
  const national = digits.replace(/^0+/, "");
  if (national.length === 10) return countryCode + national;
  return hasChatLength(national) ? national : null;
}

const hasChatLength = (digits: string) => digits.length >= 7 && digits.length <= 15;

export function buildWhatsappAppUrl(digits: string, text: string): string {
  return `whatsapp://send?phone=${digits}&text=${encodeURIComponent(text)}`;
}

export function buildWhatsappUrl(digits: string, text: string): string {
  return `${WHATSAPP_CHAT_BASE}/${digits}?text=${encodeURIComponent(text)}`;
}
