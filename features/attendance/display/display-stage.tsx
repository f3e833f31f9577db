/*
 * Draws the check-in code for members and, below it, the countdown, any failure notice and the
 * buttons for staff. What depends on time, such as the token, the countdown and its wording,
 * arrives ready in `stage`, while `display` brings the phase, the names and the actions. The only
 * state kept here is the last failure notice, which is carried from an unreachable phase into the
 * refresh that follows it.
 */
import { useRouter } from "expo-router";
import { useState } from "react";
import { ScrollView, StyleSheet, useWindowDimensions, View } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { AlertText } from "@/features/frame/alert-text";
import { SignInButton } from "@/features/frame/sign-in-button";
import { ActionButton } from "@/ui/blocks/action-button";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";
import { failureNotice, type GymDisplayNotice, gymDisplayPhaseCopy } from "./gym-display-copy";
import type { GymDisplayState } from "./gym-display-rules";
import type { GymDisplayStage } from "./gym-display-times";
import { QrCode } from "./qr-code";
import type { GymDisplay } from "./use-gym-display";

/**
 * Lower limit for the side. In a window 300 high, half the height is 150, so 160 is used and the
 * scroll view takes up what no longer fits.
 */
const SMALLEST_CODE = 160;

/**
 * `stage` is present even when its code has run out; only its `token` is null then. `gymName`
 * stands in until `names` is there.
 */
type DisplayStageProps = { display: GymDisplay; stage: GymDisplayStage; gymName: string };

/** The code, as large as the screen allows, for members to scan. */
export function DisplayStage({ display, stage, gymName }: DisplayStageProps) {
  const colors = useThemeColors();
  const router = useRouter();
  const { width, height } = useWindowDimensions();
  const { state, names, branch, close, rotate } = display;
  // The smaller of the width less both margins and half the height, so that the text and buttons
  // keep room in landscape. In a wide window 800 high this gives 400.
  const side = Math.max(SMALLEST_CODE, Math.floor(Math.min(width - 2 * spacingTokens.xl, height / 2)));
  const branchName = names?.branchName ?? branch?.name ?? "This branch";
  const notice = useFailureNotice(state);
  return (
    <SafeAreaView role="main" style={[styles.screen, { backgroundColor: colors.background }]}>
      <ScrollView contentContainerStyle={styles.stage}>
        <ThemedText kind="title" role="heading" aria-level={1} style={styles.centred}>
          {names?.gymName ?? gymName}
        </ThemedText>
        <ThemedText kind="body" tone="muted" style={styles.centred}>
          {`${branchName} · check in`}
        </ThemedText>
        {stage.token ? (
          <QrCode value={stage.token} size={side} label={`Gym check-in code for ${branchName}`} />
        ) : (
          <View style={[styles.expired, { width: side, height: side, backgroundColor: colors.panel, borderColor: colors.line }]}>
            <ThemedText kind="body" style={styles.centred}>
              {stage.expiredLabel}
            </ThemedText>
          </View>
        )}
        <ThemedText kind="title">{stage.countdown}</ThemedText>
        <ThemedText kind="body" tone="muted" style={styles.centred}>
          {stage.notice}
        </ThemedText>
        {/* Its line is always there, or everything would move with each new code. */}
        <Note kind="caption" text={state.phase === "refreshing" && !notice ? gymDisplayPhaseCopy.refreshing : " "} />
        <View style={styles.actions}>
          {notice ? <AlertText tone="danger" text={notice.message} /> : null}
          {notice?.retryable ? <ActionButton label="Retry now" onPress={rotate} /> : null}
          {notice?.signIn ? <SignInButton /> : null}
          <ActionButton variant="quiet" label="Close display" onPress={close} />
          <ActionButton
            variant="quiet"
            label="Back to staff home"
            onPress={() => {
              // Closes the display before leaving, so that the branch does not keep one that
              // nobody shows. The navigation does not wait for an outcome.
              close();
              router.dismissTo("/staff/live");
            }}
          />
        </View>
      </ScrollView>
    </SafeAreaView>
  );
}

/** Stays through the next tries, a few seconds apart, so that it is read out once. */
function useFailureNotice(state: GymDisplayState): GymDisplayNotice | null {
  // Holds the notice of the last render. A failure sets it, the next refresh still returns it, and
  // reaching showing or any other phase clears it. A refresh that starts from showing therefore
  // has no notice, and the line about rotating appears instead.
  const [last, setLast] = useState<GymDisplayNotice | null>(null);
  const notice = state.phase === "unreachable" ? failureNotice(state.failure) : state.phase === "refreshing" ? last : null;
  // Setting state during render makes React render again at once. This settles after one extra
  // pass because `failureNotice` returns the same object for the same failure; a fresh object on
  // each call would never equal `last` and would loop.
  if (notice !== last) setLast(notice);
  return notice;
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  stage: { flexGrow: 1, alignItems: "center", justifyContent: "center", gap: spacingTokens.sm, padding: spacingTokens.lg },
  centred: { textAlign: "center" },
  expired: { alignItems: "center", justifyContent: "center", borderWidth: 1, borderRadius: radiusTokens.lg, padding: spacingTokens.lg },
  actions: { width: "100%", maxWidth: 480, gap: spacingTokens.sm },
});
