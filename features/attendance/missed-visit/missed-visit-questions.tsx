/*
 * Draws the questions asked before an unconfirmed recording is given up or left behind, and the
 * titled box that they share with the form. The open question is a single value in the
 * MissedVisit, so opening one replaces the other. `ask` opens or dismisses a question, while
 * `startAnew` and `leave` carry out the choice.
 */
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { ActionButton } from "@/ui/blocks/action-button";
import { useSpokenText } from "@/ui/text/live-text";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";
import type { MissedVisit } from "./use-missed-visit";

/** A new recording could add a second visit, so it is asked for twice. */
export function NewRecordingQuestion({ visit }: { visit: MissedVisit }) {
  const { question, heldState, busy, ask, startAnew } = visit;
  // With nothing held, the form's main button already sends a new request, so there is nothing to
  // ask.
  if (!heldState) return null;
  // This press only opens the question. The button of the same name inside the box is the one that
  // calls startAnew.
  if (question !== "new") return <ActionButton variant="quiet" label="Start a new recording" disabled={busy} onPress={() => ask("new")} />;
  return (
    <Question
      title="Start a new recording?"
      text="The first request may already have recorded this visit. A new recording sends a new request, so it can add a second visit. Check this member's visit list first."
    >
      <ActionButton variant="quiet" label="Keep the unconfirmed recording" disabled={busy} onPress={() => ask(null)} />
      <ActionButton variant="quiet" label="Start a new recording" disabled={busy} onPress={startAnew} />
    </Question>
  );
}

export function CloseQuestion({ visit: { question, busy, ask, leave } }: { visit: MissedVisit }) {
  if (question !== "close") return null;
  return (
    <Question
      title="Close with an unconfirmed recording?"
      text="Tovrek keeps this recording and its request key while the app stays open, so opening the form again offers the same recording to retry. Closing the app clears it, so finish the recording before you leave."
    >
      <ActionButton variant="quiet" label="Keep this recording" disabled={busy} onPress={() => ask(null)} />
      <ActionButton variant="quiet" label="Close and keep the recording" disabled={busy} onPress={leave} />
    </Question>
  );
}

type TextBoxProps = { title: string; text?: string; children?: ReactNode };

/**
 * A component of its own so that the hook runs only while a question is on screen. Called in the
 * parents after their early returns, it would break React's fixed order of hooks. The form uses
 * TextBox directly, which speaks nothing by itself.
 */
function Question(box: TextBoxProps) {
  useSpokenText(box.title);
  return <TextBox {...box} />;
}

export function TextBox({ title, text, children }: TextBoxProps) {
  const colors = useThemeColors();
  return (
    <View style={[styles.box, { backgroundColor: colors.soft, borderColor: colors.line }]}>
      <ThemedText kind="body" strong>
        {title}
      </ThemedText>
      {text ? <Note text={text} /> : null}
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ box: { borderWidth: 1, borderRadius: radiusTokens.md, padding: spacingTokens.md, gap: spacingTokens.sm } });
