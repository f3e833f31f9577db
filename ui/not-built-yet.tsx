import { Panel } from "./panel";
import { sharedStyles } from "./shared-styles";
import { ThemedText } from "./themed-text";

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
