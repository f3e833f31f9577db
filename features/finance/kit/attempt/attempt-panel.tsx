import { useDeferredValue, useEffect, useRef, useState } from "react";
import { type HostInstance, View } from "react-native";
import { ActionButton } from "@/ui/blocks/action-button";
import { cardStyle } from "@/ui/blocks/panel";
import { Revealed, useReveal } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import type { FinanceAttempt, FinanceAttemptRow } from "./finance-attempt-store";

type AttemptPanelProps = {
  /** The action's name, then " — not confirmed as saved". */
  title: string;
  state: FinanceAttempt["state"];
  rows: readonly FinanceAttemptRow[];
  message?: string | null;
  onRetry: () => void;
  onStartNew: () => void;
};

/** Stands in place of a form while its write is under way or unclear. Starting anew takes a second press: it may record twice. */
export function AttemptPanel({ title, state, rows, message, onRetry, onStartNew }: AttemptPanelProps) {
  const colors = useThemeColors();
  const panel = useRef<HostInstance>(null);
  const reveal = useReveal();
  // Drawn together with the rest of long rows above, which would else push it out of view.
  const rowsAreDrawn = useDeferredValue(true, false);
  useEffect(() => {
    if (rowsAreDrawn) reveal(panel.current);
  }, [rowsAreDrawn, reveal]);
  const [armed, setArmed] = useState(false);
  const isUnclear = state === "ambiguous";
  const startNew = () => {
    setArmed(false);
    onStartNew();
  };
  return (
    // Below long rows, too, it is what a sheet that opens shows first; and it grows once the outcome is unclear.
    <View ref={panel} onLayout={() => reveal(panel.current)} style={cardStyle(colors)}>
      <ThemedText kind="heading" role="heading">
        {title}
      </ThemedText>
      <StatusLine
        key={state}
        tone={isUnclear ? "danger" : "muted"}
        message={
          isUnclear
            ? "Not confirmed as saved — retry sends the same request, so it cannot record twice. The values below are frozen until the server answers."
            : "Sending. Wait for the server to answer."
        }
      />
      {message ? <ThemedText kind="label">{message}</ThemedText> : null}
      {rows.map(({ label, value }) => (
        // A payment has a line for each invoice that it settles.
        <View key={`${label} ${value}`}>
          <Note kind="caption" text={label} />
          <ThemedText kind="label">{value}</ThemedText>
        </View>
      ))}
      {isUnclear ? (
        <>
          <ActionButton label="Retry the same request" onPress={onRetry} />
          {armed ? (
            <Revealed>
              <ActionButton variant="quiet" label="I checked the records — start a new request" onPress={startNew} />
              <ThemedText kind="caption" tone="muted" aria-live="polite">
                Only start over after checking the list: the first attempt may already be saved, and a new request would record twice.
              </ThemedText>
            </Revealed>
          ) : (
            <ActionButton variant="quiet" label="Start a new request" onPress={() => setArmed(true)} />
          )}
        </>
      ) : null}
    </View>
  );
}
