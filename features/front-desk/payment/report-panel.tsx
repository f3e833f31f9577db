import type { ReactNode, Ref } from "react";
import { type HostInstance, View } from "react-native";
import { Panel } from "@/ui/blocks/panel";
import { StatusLine } from "@/ui/blocks/status-line";
import { Note } from "@/ui/text/note";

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
        {note ? <Note kind="caption" text={note} /> : null}
        <StatusLine message={error} tone="danger" />
      </Panel>
    </View>
  );
}
