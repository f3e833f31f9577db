/*
 * Shows the sheet in which staff pick a purpose, edit or draft a text and open WhatsApp with it.
 * State is split by how long it must live: MessageSheet keeps the work under way and the language
 * across openings, while MessageForm gets purpose, text and error from useMessage and starts
 * afresh each time. The form hands its tasks up through start, and the resulting flags come back
 * down to its buttons and also mark the sheet as busy.
 */
import { useState } from "react";
import type { MessageDraftLanguage } from "@/contracts/messages/message-draft-values";
import { ActionButton } from "@/ui/blocks/action-button";
import { HeadingRow } from "@/ui/blocks/heading-row";
import { PinnedBar, Revealed } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { WrapRow } from "@/ui/blocks/wrap-row";
import { ChipScroller } from "@/ui/forms/chip-rows";
import { Field } from "@/ui/forms/field";
import { OptionChip } from "@/ui/forms/option-chip";
import { InfoButton } from "@/ui/sheets/info-button";
import { TitledSheet } from "@/ui/sheets/titled-sheet";
import { Note } from "@/ui/text/note";
import { Icon } from "@/ui/theme/icon";
import { useThemeColors } from "@/ui/theme/theme";
import { WHATSAPP_PURPOSES, whatsappPurposeAvailability, whatsappPurposeLabel } from "./message-purposes";
import { type MessageFacts, useMessage, useMessageWork } from "./use-message";

/**
 * Language and start are left out because the sheet supplies them itself.
 */
type MessageSheetProps = Omit<MessageFacts, "language" | "start"> & {
  memberName: string;
  /** Counts the openings: each starts with the ready text again. */
  opening: number;
  onClose: () => void;
};

const TITLE = "Message on WhatsApp";
/**
 * Serves as the field's limit and as the total in the counter below it, so the two agree.
 */
const LONGEST_TEXT = 4096;
const LANGUAGES: readonly [MessageDraftLanguage, string][] = [
  ["en", "English"],
  ["hi", "हिंदी"],
  ["hinglish", "Hinglish"],
];

export function MessageSheet({ onClose, opening, memberName, ...message }: MessageSheetProps) {
  // Held above the keyed form: a task that outlasts its form still clears its flag here, and a new
  // form sees that the work is running.
  const { isWriting, isOpening, start } = useMessageWork();
  const [language, setLanguage] = useState<MessageDraftLanguage>("en");
  // The form is keyed by the opening count, so a new count discards its purpose, text and error.
  // The language lies outside that key and is kept from one opening to the next.
  return (
    <TitledSheet
      visible={message.isOpen}
      title={TITLE}
      heading={<MessageHeading memberName={memberName} />}
      tallest="85%"
      closeBeside="Close"
      busy={isWriting || isOpening}
      onClose={onClose}
    >
      <MessageForm key={opening} {...message} isWriting={isWriting} isOpening={isOpening} start={start} language={language} onLanguage={setLanguage} />
    </TitledSheet>
  );
}

function MessageHeading({ memberName }: { memberName: string }) {
  const colors = useThemeColors();
  return (
    <HeadingRow kind="heading" level={2} text={TITLE} icon={<Icon name="logo-whatsapp" size={22} color={colors.success} />}>
      <InfoButton title={TITLE} body={infoOf(memberName)} />
    </HeadingRow>
  );
}

/**
 * The language itself arrives with the message facts, because the draft request needs it; only its
 * setter is added here.
 */
type MessageFormProps = MessageFacts & {
  isWriting: boolean;
  isOpening: boolean;
  onLanguage: (language: MessageDraftLanguage) => void;
};

function MessageForm({ isWriting, isOpening, onLanguage, ...facts }: MessageFormProps) {
  // A null write means that neither the caller nor the server can draft, and the language chips
  // then disappear together with the button.
  const { purpose, consent, text, error, choose, setText, write, open } = useMessage(facts);
  // The chosen purpose is judged as well as each chip, because the default one may be promotional.
  // With "birthday" and a null consent, the reason appears and Open WhatsApp is disabled although
  // nobody pressed a chip.
  const { available, reason } = whatsappPurposeAvailability(purpose, consent);
  // The error block is keyed by its message, so a different error mounts a new Revealed.
  return (
    <>
      <ChipScroller>
        {WHATSAPP_PURPOSES.map((option) => (
          <OptionChip
            key={option}
            label={whatsappPurposeLabel(option)}
            selected={option === purpose}
            disabled={!whatsappPurposeAvailability(option, consent).available}
            onPress={() => choose(option)}
          />
        ))}
      </ChipScroller>
      {reason ? <Note kind="caption" text={reason} /> : null}
      <Field label="Message" placeholder="Edit the message" multiline rows={5} maxLength={LONGEST_TEXT} value={text} onChangeText={setText} />
      <Note kind="caption" text={`${text.length} / ${LONGEST_TEXT} characters`} />
      {error ? (
        <Revealed key={error}>
          <StatusLine tone="danger" message={error} />
        </Revealed>
      ) : null}
      {write ? (
        <>
          <WrapRow>
            {LANGUAGES.map(([code, label]) => (
              <OptionChip key={code} label={label} selected={code === facts.language} onPress={() => onLanguage(code)} />
            ))}
          </WrapRow>
          <ActionButton label={isWriting ? "Writing…" : "Write with AI"} variant="quiet" disabled={isWriting} onPress={write} />
        </>
      ) : null}
      <PinnedBar>
        <ActionButton label={isOpening ? "Opening…" : "Open WhatsApp"} disabled={isOpening || !available} onPress={open} />
      </PinnedBar>
    </>
  );
}

const infoOf = (memberName: string) => [
  `Opens ${memberName}'s chat in your WhatsApp with this message ready to send. Nothing is sent automatically.`,
  "Essential reminders stay available after an opt-out; promotional messages are disabled for members who opted out.",
];
