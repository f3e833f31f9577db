import { ThemedText } from "@/ui/text/themed-text";
import { sharedStyles } from "@/ui/theme/shared-styles";
import { Panel } from "./panel";

/** Stands for a screen that is not there yet. */
export function NotBuiltYet({ title }: { title: string }) {
  return (
    <Panel title={title}>
      <ThemedText tone="muted" style={sharedStyles.meta}>
        This screen is not built yet.
      </ThemedText>
    </Panel>
  );
}
