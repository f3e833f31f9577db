/*
 * Draws the consent as a check row and its notice as a status line, holding no state: a press asks
 * the caller for the opposite, and the tick moves only when a new optedIn arrives.
 */
import { StatusLine } from "@/ui/blocks/status-line";
import { CheckRow } from "@/ui/forms/check-row";
import { consentToggleLabels } from "./whatsapp-copy";

type WhatsAppConsentToggleProps = { optedIn: boolean; disabled: boolean; busy: boolean; onOptIn: () => void; onOptOut: () => void };

export function WhatsAppConsentToggle({ optedIn, disabled, busy, onOptIn, onOptOut }: WhatsAppConsentToggleProps) {
  return <CheckRow {...consentToggleLabels(optedIn)} checked={optedIn} disabled={disabled || busy} onPress={optedIn ? onOptOut : onOptIn} />;
}

export function WhatsappConsentNotice({ notice }: { notice?: string | null }) {
  return <StatusLine message={notice} />;
}
