import { ThemedText } from "./themed-text";

/** A quiet sentence between other things. */
export function Note({ text, kind = "label" }: { text: string; kind?: "label" | "caption" }) {
  return (
    <ThemedText kind={kind} tone="muted">
      {text}
    </ThemedText>
  );
}
