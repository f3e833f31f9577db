import { type ReactNode, useState } from "react";
import { StyleSheet } from "react-native";
import { ActionButton } from "@/ui/blocks/action-button";
import { formatDay } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { Icon } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { useThemeColors } from "@/ui/theme/theme";
import { toWhatsappDigits } from "./chat-links";
import { WHATSAPP_NO_PHONE, type WhatsappPurpose } from "./message-purposes";
import { MessageSheet } from "./message-sheet";
import { buildWhatsappMessage, type WhatsappMessageValues } from "./message-texts";

type MessageOnWhatsappProps = Omit<WhatsappMessageValues, "memberName"> & {
  phone: string | null;
  memberName: string;
  defaultPurpose?: WhatsappPurpose;
  /** Needed for the consent and for drafts. */
  businessId?: string;
  memberId?: string;
  /** The member's consent to promotion, where the caller knows it. */
  optedIn?: boolean;
  onWriteWithAi?: (purpose: WhatsappPurpose) => Promise<string>;
  /** An icon in place of the button. */
  compact?: boolean;
  /** Draws a control of the caller's own. */
  trigger?: (open: () => void) => ReactNode;
};

/** The one control through which staff write to a member. Nothing is sent here: the chat opens with the text ready. */
export function MessageOnWhatsapp({ phone, defaultPurpose = "renewal_reminder", compact, trigger, ...message }: MessageOnWhatsappProps) {
  const [openings, setOpenings] = useState(0);
  const [isOpen, setIsOpen] = useState(false);
  const digits = toWhatsappDigits(phone);
  const open = () => {
    setOpenings((count) => count + 1);
    setIsOpen(true);
  };
  const readyText = (purpose: WhatsappPurpose) => buildWhatsappMessage(purpose, message, { formatDate: formatDay, formatMoney: formatMinorCurrency });
  return (
    <>
      {trigger ? trigger(open) : compact ? <IconTrigger memberName={message.memberName} disabled={!digits} onPress={open} /> : null}
      {!trigger && !compact ? <ActionButton label={digits ? "WhatsApp" : WHATSAPP_NO_PHONE} variant="quiet" disabled={!digits} onPress={open} /> : null}
      {/* Built when it is first opened: a list holds many triggers. */}
      {openings > 0 ? (
        <MessageSheet
          {...message}
          opening={openings}
          isOpen={isOpen}
          digits={digits}
          defaultPurpose={defaultPurpose}
          readyText={readyText}
          onClose={() => setIsOpen(false)}
        />
      ) : null}
    </>
  );
}

function IconTrigger({ memberName, disabled, onPress }: { memberName: string; disabled: boolean; onPress: () => void }) {
  const colors = useThemeColors();
  return (
    <Pressable
      role="button"
      aria-label={disabled ? WHATSAPP_NO_PHONE : `Message ${memberName} on WhatsApp`}
      accessibilityHint="Opens the WhatsApp message sheet"
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.icon, { opacity: disabled ? 0.4 : pressed ? 0.6 : 1 }]}
    >
      <Icon name="logo-whatsapp" size={22} color={colors.success} />
    </Pressable>
  );
}

export const COMPACT_TRIGGER_WIDTH = 44;

const styles = StyleSheet.create({ icon: { width: COMPACT_TRIGGER_WIDTH, height: 44, alignItems: "center", justifyContent: "center" } });
