import { useRef, useState } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { gymApi } from "@/api/gym-api";
import { readFailure } from "@/api/read-failure";
import { staffApi } from "@/api/staff-api";
import type { MessageDraftLanguage } from "@/contracts/messages/message-draft-choices";
import { ActionButton } from "@/ui/blocks/action-button";
import { StatusLine } from "@/ui/blocks/status-line";
import { ChipScroller, FilterRow } from "@/ui/forms/chip-rows";
import { Field } from "@/ui/forms/field";
import { OptionChip } from "@/ui/forms/option-chip";
import { BottomSheet } from "@/ui/sheets/bottom-sheet";
import { InfoButton } from "@/ui/sheets/info-button";
import { ThemedText } from "@/ui/text/themed-text";
import { Icon } from "@/ui/theme/icon";
import { sharedStyles } from "@/ui/theme/shared-styles";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { WHATSAPP_PURPOSES, type WhatsappPurpose, whatsappPurposeAvailability, whatsappPurposeLabel } from "./message-purposes";
import { openChat } from "./open-chat";
import { usePromotionalConsent } from "./use-promotional-consent";

type MessageSheetProps = {
  memberName: string;
  businessId?: string;
  memberId?: string;
  optedIn?: boolean;
  onWriteWithAi?: (purpose: WhatsappPurpose) => Promise<string>;
  /** Counts the openings: each starts with the ready text again. */
  opening: number;
  isOpen: boolean;
  /** Null for a member without a usable phone. */
  digits: string | null;
  defaultPurpose: WhatsappPurpose;
  readyText: (purpose: WhatsappPurpose) => string;
  onClose: () => void;
};

const TITLE = "Message on WhatsApp";
const LONGEST_TEXT = 4096;
const LANGUAGES: readonly [MessageDraftLanguage, string][] = [
  ["en", "English"],
  ["hi", "हिंदी"],
  ["hinglish", "Hinglish"],
];

type Work = "writing" | "opening";

export function MessageSheet({ isOpen, onClose, opening, ...sheet }: MessageSheetProps) {
  const [underWay, setUnderWay] = useState<readonly Work[]>([]);
  const [language, setLanguage] = useState<MessageDraftLanguage>("en");
  const closeUnlessBusy = () => {
    if (underWay.length === 0) onClose();
  };
  /** One of a kind at a time. */
  const start = (work: Work, task: () => Promise<void>) => {
    if (underWay.includes(work)) return;
    setUnderWay((others) => [...others, work]);
    void task().then(() => setUnderWay((all) => all.filter((other) => other !== work)));
  };
  return (
    <BottomSheet visible={isOpen} title={TITLE} largestShare={0.85} onClose={closeUnlessBusy}>
      <MessageForm key={opening} {...sheet} isOpen={isOpen} underWay={underWay} onStart={start} language={language} onLanguage={setLanguage} />
    </BottomSheet>
  );
}

type MessageFormProps = Omit<MessageSheetProps, "onClose" | "opening"> & {
  underWay: readonly Work[];
  onStart: (work: Work, task: () => Promise<void>) => void;
  language: MessageDraftLanguage;
  onLanguage: (language: MessageDraftLanguage) => void;
};

function MessageForm(props: MessageFormProps) {
  const { memberName, digits, defaultPurpose, readyText, underWay, onStart, language, onLanguage } = props;
  const colors = useThemeColors();
  const [purpose, setPurpose] = useState(defaultPurpose);
  const chosen = useRef(defaultPurpose);
  const [text, setText] = useState(() => readyText(defaultPurpose));
  const [error, setError] = useState("");
  const consent = usePromotionalConsent(props);
  const { available, reason } = whatsappPurposeAvailability(purpose, consent);
  const write = writerOf(props);

  const choose = (next: WhatsappPurpose) => {
    setPurpose(next);
    chosen.current = next;
    setText(readyText(next));
    setError("");
  };
  const writeDraft = async () => {
    if (!write) return;
    setError("");
    try {
      const draft = await write(purpose);
      // Another purpose chosen meanwhile has its own text by now.
      if (chosen.current === purpose) setText(draft);
    } catch (failure) {
      setError(
        isDraftLimit(failure) ? "Daily AI draft limit reached. Use a ready message instead." : "The AI draft could not be written. Edit the text instead.",
      );
    }
  };
  const openWhatsapp = async () => {
    if (digits) await openChat(digits, text).catch(() => setError("WhatsApp could not be opened on this phone."));
  };
  const isWriting = underWay.includes("writing");
  const isOpening = underWay.includes("opening");

  return (
    <>
      <View style={styles.head}>
        <Icon name="logo-whatsapp" size={22} color={colors.success} />
        <ThemedText role="heading" aria-level={2} style={[sharedStyles.gymName, styles.title]}>
          {TITLE}
        </ThemedText>
        <InfoButton title={TITLE} body={infoOf(memberName)} />
      </View>
      <ScrollView style={styles.scroll} contentContainerStyle={styles.body} keyboardShouldPersistTaps="handled">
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
        {reason ? (
          <ThemedText tone="muted" style={sharedStyles.note}>
            {reason}
          </ThemedText>
        ) : null}
        <Field label="Message" placeholder="Edit the message" multiline rows={5} maxLength={LONGEST_TEXT} value={text} onChangeText={setText} />
        <ThemedText tone="muted" style={sharedStyles.note}>{`${text.length} / ${LONGEST_TEXT} characters`}</ThemedText>
        <StatusLine tone="danger" message={error} />
        {write ? (
          <>
            <FilterRow>
              {LANGUAGES.map(([code, label]) => (
                <OptionChip key={code} label={label} selected={code === language} onPress={() => onLanguage(code)} />
              ))}
            </FilterRow>
            <ActionButton
              label={isWriting ? "Writing…" : "Write with AI"}
              variant="quiet"
              disabled={isWriting}
              onPress={() => onStart("writing", writeDraft)}
            />
          </>
        ) : null}
      </ScrollView>
      <ActionButton label={isOpening ? "Opening…" : "Open WhatsApp"} disabled={isOpening || !available} onPress={() => onStart("opening", openWhatsapp)} />
    </>
  );
}

/** The caller's writer, else the server's drafts; null hides the row. */
function writerOf({ onWriteWithAi, businessId, memberId, language }: MessageFormProps): ((purpose: WhatsappPurpose) => Promise<string>) | null {
  if (onWriteWithAi) return onWriteWithAi;
  if (!staffApi || !businessId || !memberId) return null;
  return async (purpose) => (await gymApi(businessId).messageDrafts.draft({ memberId, purpose, language })).text;
}

const isDraftLimit = (failure: unknown) => readFailure(failure).code === "TOO_MANY_REQUESTS";

const infoOf = (memberName: string) => [
  `Opens ${memberName}'s chat in your WhatsApp with this message ready to send. Nothing is sent automatically.`,
  "Essential reminders stay available after an opt-out; promotional messages are disabled for members who opted out.",
];

const styles = StyleSheet.create({
  head: { flexDirection: "row", alignItems: "center", gap: spacingTokens.sm },
  title: { flex: 1 },
  scroll: { flexShrink: 1, flexGrow: 0 },
  body: { gap: spacingTokens.md },
});
