/**
 * Decides which WhatsApp purposes may be offered to a member. The tuple is the source of the
 * purpose type, and both records are keyed by that type, so a purpose added here does not compile
 * until it has a kind and a label. Availability reads the kind first and the consent second.
 */
export const WHATSAPP_PURPOSES = ["renewal_reminder", "payment_due", "plan_expired", "welcome", "birthday", "missed_you", "custom"] as const;

export type WhatsappPurpose = (typeof WHATSAPP_PURPOSES)[number];

/** Essential messages reach a member whatever they said about promotion. */
export const WHATSAPP_PURPOSE_KIND: Record<WhatsappPurpose, "essential" | "promotional"> = {
  renewal_reminder: "essential",
  payment_due: "essential",
  plan_expired: "promotional",
  welcome: "promotional",
  birthday: "promotional",
  missed_you: "promotional",
  custom: "promotional",
};

const LABELS: Record<WhatsappPurpose, string> = {
  renewal_reminder: "Renewal reminder",
  payment_due: "Payment due",
  plan_expired: "Plan expired",
  welcome: "Welcome",
  birthday: "Birthday",
  missed_you: "Missed you",
  custom: "Custom",
};

export const WHATSAPP_PROMOTIONAL_OPT_OUT = "Opted out of promotional messages";
export const WHATSAPP_CONSENT_UNKNOWN = "Consent unavailable — only essential messages";
export const WHATSAPP_NO_PHONE = "No mobile number";

export const whatsappPurposeLabel = (purpose: WhatsappPurpose): string => LABELS[purpose];

/** Consent that is not known is not given. */
export function whatsappPurposeAvailability(purpose: WhatsappPurpose, optedIn: boolean | null | undefined): { available: boolean; reason?: string } {
  if (WHATSAPP_PURPOSE_KIND[purpose] === "essential" || optedIn === true) return { available: true };
  // Only false counts as a refusal; null and undefined both get the other reason, so a consent
  // that could not be read is not shown as an opt-out.
  return { available: false, reason: optedIn === false ? WHATSAPP_PROMOTIONAL_OPT_OUT : WHATSAPP_CONSENT_UNKNOWN };
}
