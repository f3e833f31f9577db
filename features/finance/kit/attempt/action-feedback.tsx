import { View } from "react-native";
import { ActionButton } from "@/ui/blocks/action-button";
import { cardStyle } from "@/ui/blocks/panel";
import { StatusLine } from "@/ui/blocks/status-line";
import { useThemeColors } from "@/ui/theme/theme";

type ActionFeedbackProps = {
  /** "error" for a failure. */
  tone: "error" | "info";
  message: string;
  /** Only for an error. */
  onRetry?: () => void;
};

/** The sentence that a write ended with, under its form. */
export function ActionFeedback({ tone, message, onRetry }: ActionFeedbackProps) {
  const failed = tone === "error";
  return (
    <View style={cardStyle(useThemeColors())}>
      <StatusLine tone={failed ? "danger" : "muted"} message={message} />
      {failed && onRetry ? <ActionButton label="Retry with the same key" onPress={onRetry} /> : null}
    </View>
  );
}
