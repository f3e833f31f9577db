/*
 * Shows how to reach a member, with the phone number and e-mail address as links, and when the
 * record was made and last changed. Whether the number is shown in full is for the parent to hold;
 * the toggle only reports back to it. Masking changes what is seen and spoken, while a call still
 * uses the full number. A link that fails to open leads to a dialog with the number or address, so
 * that staff can use it on another device.
 */
import { StyleSheet } from "react-native";
import type { LocalMember } from "@/data/local/readers";
import { dialablePhone, mailLink } from "@/features/members/member-labels";
import { openLink } from "@/platform/device/links";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { Panel } from "@/ui/blocks/panel";
import { Row } from "@/ui/blocks/row";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { InlineAction } from "@/ui/forms/inline-action";
import { formatDateTime } from "@/ui/text/display-dates";
import { ThemedText } from "@/ui/text/themed-text";
import { Pressable } from "@/ui/theme/pressable";
import { spacingTokens } from "@/ui/theme/tokens";
import { maskPhone } from "./mask-phone";

/**
 * The text of each note is also its React key, so no two notes may be the same.
 */
type MemberContactProps = {
  member: LocalMember;
  /** What staff must know about the state of this record. */
  notes: readonly string[];
  isPhoneShown: boolean;
  onTogglePhone: () => void;
};

export function MemberContact({ member: { phone, email, createdAt, updatedAt }, notes, isPhoneShown, onTogglePhone }: MemberContactProps) {
  const call = () => {
    // Where there is no number, or nothing in it that can be dialled, a press does nothing.
    const number = phone && dialablePhone(phone);
    if (number) openOrShow(`tel:${number}`, { title: "This device makes no calls", message: number });
  };
  // The dialog gets the plain address, not the link made from it.
  const write = (address: string) => openOrShow(mailLink(address), { title: "No e-mail application is set up", message: address });
  // Hidden, "+91 12345 67890" becomes "+91 ••••• ••890". The spoken label is made from this text
  // too, so a screen reader does not give away the hidden digits. A missing or empty number stays
  // falsy and leads to "Not recorded".
  const shownPhone = phone && (isPhoneShown ? phone : maskPhone(phone));
  return (
    <Panel title="Contact">
      {notes.map((note) => (
        <ThemedText key={note} kind="caption" tone="muted">
          {note}
        </ThemedText>
      ))}
      {shownPhone ? (
        <LinkRow label="Phone" value={shownPhone} spokenLabel={`Call ${shownPhone}`} hint="Calls the member" onPress={call}>
          <InlineAction label={isPhoneShown ? "Hide number" : "Show number"} hint="Shows or hides the phone number" onPress={onTogglePhone} />
        </LinkRow>
      ) : (
        <Row label="Phone" value="Not recorded" />
      )}
      {email ? (
        <LinkRow label="Email" value={email} spokenLabel={`Email ${email}`} hint="Emails the member" onPress={() => write(email.trim())} />
      ) : (
        <Row label="Email" value="Not recorded" />
      )}
      <Row label="Recorded" value={formatDateTime(createdAt)} />
      <Row label="Last changed" value={formatDateTime(updatedAt)} />
    </Panel>
  );
}

/** A tablet opens no call, and an iPhone without its mail application no e-mail. */
function openOrShow(link: string, notice: { title: string; message: string }): void {
  // Nobody waits for this: a press returns at once, and the answer to the dialog is not used.
  openLink(link).catch(() => confirmDialog({ ...notice, confirmLabel: "OK" }));
}

/**
 * The visible value is a bare number or address, so the spoken label has to say what a press does
 * with it.
 */
type LinkRowProps = { label: string; value: string; spokenLabel: string; hint: string; onPress: () => void; children?: React.ReactNode };

/**
 * The children stand beside the pressable value, not within it, so pressing "Show number" does not
 * start a call.
 */
function LinkRow({ label, value, spokenLabel, hint, onPress, children }: LinkRowProps) {
  return (
    <WrapRow align="center" gap={spacingTokens.md} rowGap={spacingTokens.lg}>
      <Share>
        <ThemedText kind="label" tone="muted">
          {label}
        </ThemedText>
      </Share>
      {children}
      <Pressable role="link" aria-label={spokenLabel} accessibilityHint={hint} onPress={onPress} style={styles.link}>
        <ThemedText kind="label" strong tone="accent" style={styles.value}>
          {value}
        </ThemedText>
      </Pressable>
    </WrapRow>
  );
}

/**
 * The negative margin takes back from the layout what the padding adds.
 */
const styles = StyleSheet.create({
  // As large as a finger, it reaches into the space around its line.
  link: {
    minWidth: 44,
    minHeight: 44,
    paddingVertical: spacingTokens.sm,
    marginVertical: -spacingTokens.sm,
    maxWidth: "100%",
    justifyContent: "center",
  },
  value: { textAlign: "right" },
});
