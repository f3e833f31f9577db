import type { ReactNode, Ref } from "react";
import { type HostInstance, View } from "react-native";
import { Panel } from "@/ui/blocks/panel";
import { StatusLine } from "@/ui/blocks/status-line";
import { ThemedText } from "@/ui/text/themed-text";

type ReportPanelProps = {
  title: string;
  note?: string | null;
  error?: string;
  children: ReactNode;
  ref?: Ref<HostInstance>;
};

/** One question of the form: its controls, a note on them, and what is wrong with the answer. */
export function ReportPanel({ title, note, error, children, ref }: ReportPanelProps) {
  return (
    <View ref={ref}>
      <Panel title={title}>
        {children}
        {note ? (
          <ThemedText kind="caption" tone="muted">
            {note}
          </ThemedText>
        ) : null}
        <StatusLine message={error} tone="danger" />
      </Panel>
    </View>
  );
}
