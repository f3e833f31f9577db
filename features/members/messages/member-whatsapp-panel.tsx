/*
 * Shows whether a member agrees to promotional WhatsApp messages and lets staff change it as far
 * as their role allows. The consent hook supplies the state and both actions; the panel decides
 * who sees it, when the toggle is locked and what is asked first. An opt-in goes straight to the
 * hook, an opt-out passes through a dialog.
 */
import type { StaffRole } from "@/features/frame/role-rights";
import type { WhatsappConsent } from "@/features/members/record/member-record";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { Panel } from "@/ui/blocks/panel";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { useWhatsappConsent } from "./use-whatsapp-consent";
import { WhatsAppConsentToggle, WhatsappConsentNotice } from "./whatsapp-consent-toggle";
import { WHATSAPP_ESSENTIAL_NOTE, WHATSAPP_RECONSENT_NOTE, whatsappReconsentNote } from "./whatsapp-copy";

type MemberWhatsappPanelProps = { businessId: string; memberId: string; role: StaffRole | null; online: boolean; consent: WhatsappConsent | null };

/** Whether a member receives offers. Reception may only record that somebody wants none. */
export function MemberWhatsappPanel({ role, online, ...facts }: MemberWhatsappPanelProps) {
  // Called before the role is checked, because hooks must run on every render; a return above it
  // would break once the role changes.
  const { optedIn, needsReconsent, reconsentReason, busy, notice, optIn, optOut } = useWhatsappConsent(facts);
  const canOptIn = role === "owner" || role === "admin";
  // A role that is still null sees nothing either.
  if (!canOptIn && role !== "reception") return null;
  const askToOptOut = async () => {
    const confirmed = await confirmDialog({
      title: "Record WhatsApp opt-out?",
      message: "Offers and promotions will stop. Renewal and payment reminders still send while reminders are on.",
      cancelLabel: "Cancel",
      confirmLabel: "Record opt-out",
      destructive: true,
    });
    // Turning the dialog down leaves the consent as it was.
    if (confirmed) optOut();
  };
  // For reception the toggle works one way: usable while the member is opted in, locked once opted
  // out, since the way back belongs to an owner or admin. Without a network it is locked for
  // everyone, and a note says why.
  return (
    <Panel title="WhatsApp messages" info={infoFor(canOptIn)}>
      <WhatsAppConsentToggle optedIn={optedIn} disabled={!online || (!canOptIn && !optedIn)} busy={busy} onOptIn={optIn} onOptOut={askToOptOut} />
      {needsReconsent ? (
        <ThemedText kind="label" tone="warning">
          {whatsappReconsentNote(reconsentReason) ?? WHATSAPP_RECONSENT_NOTE}
        </ThemedText>
      ) : null}
      {online ? null : <Note text="Changing WhatsApp consent needs a connection." />}
      <WhatsappConsentNotice notice={notice} />
    </Panel>
  );
}

/**
 * Only the sentence about agreeing again depends on the role; it tells reception whom to turn to
 * when the toggle is locked for them.
 */
const infoFor = (canOptIn: boolean) => [
  "Members agree to promotional WhatsApp messages through the gym policy, so they receive offers and promotions by default.",
  WHATSAPP_ESSENTIAL_NOTE,
  "Record an opt-out as soon as a member says they do not want offers or promotions. Opting out never stops renewal or payment reminders.",
  canOptIn
    ? "If they change their mind, record that they agree to promotions again."
    : "Reception can record opt-outs; an owner or admin records an agreement again.",
  "Messages send only when the gym turns reminders on and its WhatsApp account is connected.",
];
