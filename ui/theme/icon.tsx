import Ionicons from "@expo/vector-icons/Ionicons";
import { fixedTextSize } from "@/platform/page/fixed-text-size";

/** Every icon that is drawn anywhere: builds leave the others out. */
export type IconName =
  | "add"
  | "alert-circle-outline"
  | "archive-outline"
  | "business-outline"
  | "card-outline"
  | "checkmark"
  | "checkmark-circle"
  | "checkmark-circle-outline"
  | "chevron-back"
  | "chevron-down"
  | "chevron-forward"
  | "cloud-done"
  | "cloud-done-outline"
  | "cloud-download-outline"
  | "cloud-offline-outline"
  | "cog-outline"
  | "flashlight"
  | "flashlight-outline"
  | "help-circle"
  | "home-outline"
  | "information-circle"
  | "information-circle-outline"
  | "location"
  | "lock-closed-outline"
  | "log-in-outline"
  | "log-out-outline"
  | "logo-whatsapp"
  | "megaphone-outline"
  | "menu-outline"
  | "notifications-outline"
  | "pause"
  | "pencil-outline"
  | "people-outline"
  | "phone-portrait"
  | "play"
  | "pricetag-outline"
  | "qr-code-outline"
  | "refresh"
  | "refresh-outline"
  | "search-outline"
  | "sync-outline"
  | "wallet"
  | "wallet-outline"
  | "warning";

/** A glyph beside words. Screen readers pass over it: the control that holds it has a label. */
export function Icon({ name, size, color }: { name: IconName; size: number; color: string }) {
  return <Ionicons name={name} size={size} color={color} style={fixedTextSize} aria-hidden />;
}
