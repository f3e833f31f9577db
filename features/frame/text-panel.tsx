import type { ReactNode } from "react";
import { Panel } from "@/ui/blocks/panel";
import { ThemedText } from "@/ui/text/themed-text";

/** Says why a screen has no content yet, with the way on below. */
export function TextPanel({ title, text, children }: { title: string; text: string; children?: ReactNode }) {
  return (
    <Panel title={title}>
      <ThemedText kind="body" tone="muted">
        {text}
      </ThemedText>
      {children}
    </Panel>
  );
}
