import { ThemedText } from "@/ui/text/themed-text";

/** What became of a save, read out as soon as it appears. */
export function AlertText({ text, tone }: { text: string; tone?: "danger" }) {
  return (
    <ThemedText kind="body" role="alert" aria-live="assertive" tone={tone}>
      {text}
    </ThemedText>
  );
}
