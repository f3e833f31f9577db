import { ThemedText } from "@/ui/text/themed-text";

type StatusLineProps = {
  message?: string | null;
  /** "danger" for a failure. */
  tone?: "muted" | "danger";
};

/** The outcome of a save in one line, announced whenever it changes. */
export function StatusLine({ message, tone = "muted" }: StatusLineProps) {
  if (!message) return null;
  return (
    <ThemedText kind="body" tone={tone} role={tone === "danger" ? "alert" : undefined} aria-live="polite">
      {message}
    </ThemedText>
  );
}
