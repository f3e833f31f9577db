import { useLiveText } from "@/ui/text/live-text";
import { ThemedText } from "@/ui/text/themed-text";

/** What became of a save, read out as soon as it appears. */
export function AlertText({ text, tone }: { text: string; tone?: "danger" }) {
  useLiveText(text);
  return (
    <ThemedText kind="body" role="alert" aria-live="assertive" tone={tone}>
      {text}
    </ThemedText>
  );
}
