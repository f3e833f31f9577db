import { ThemedText } from "@/ui/text/themed-text";
import { Panel } from "./panel";

/** Stands for a screen that is not there yet. */
export function NotBuiltYet({ title }: { title: string }) {
  return (
    <Panel title={title}>
      <ThemedText kind="label" tone="muted">
        This screen is not built yet.
      </ThemedText>
    </Panel>
  );
}
