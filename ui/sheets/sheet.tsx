import { type ReactNode, use, useState } from "react";
import { KeyboardAvoidingView, StyleSheet, View, type ViewStyle } from "react-native";
import { IsOpenContext } from "@/platform/page/in-front";
import { Modal } from "@/platform/page/modal";
import { BarPlaceContext } from "@/ui/blocks/pinned-bar";
import { useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";
import { useModalClosed } from "./inner-sheet";
import { useModalAnimation } from "./modal-animation";
import { useOpenSheet } from "./open-sheets";
import { aboveScrim, Scrim } from "./scrim";

type SheetProps = {
  visible: boolean;
  /** Names the sheet for screen readers; its content draws the heading. */
  title: string;
  /** Not called while `busy`. The sheet never hides itself: the screen sets `visible`. */
  onClose: () => void;
  /** Once it has left the screen, for a sheet around it: see `useInnerSheet`. */
  onClosed?: () => void;
  busy?: boolean;
  place?: "bottom" | "middle" | "full";
  motion?: "slide" | "fade";
  /** The part of the height above the keyboard that it may take. */
  tallest?: `${number}%`;
  /** Labels the dimmed screen, which then closes the sheet. Without it a tap there does nothing. */
  closeBeside?: string;
  /** A part that may grow long scrolls by itself and shrinks. A sheet that opens from this one belongs here, or iOS does not show it. */
  children?: ReactNode;
};

/** The frame of every sheet: over the dimmed screen and above the keyboard. */
export function Sheet({
  visible,
  title,
  onClose,
  onClosed,
  busy = false,
  place = "bottom",
  motion = "slide",
  tallest = "92%",
  closeBeside,
  children,
}: SheetProps) {
  const colors = useThemeColors();
  const animation = useModalAnimation(motion);
  const onDismiss = useModalClosed(visible, onClosed);
  const isOpen = use(IsOpenContext) && visible;
  useOpenSheet(isOpen);
  const closeUnlessBusy = () => {
    if (!busy) onClose();
  };
  return (
    <Modal transparent visible={visible} animationType={animation} onRequestClose={closeUnlessBusy} onDismiss={onDismiss} aria-label={title}>
      {/* It fills the screen, so that the room it makes for the keyboard does not change its own height. */}
      <KeyboardAvoidingView behavior="padding" style={[styles.screen, screens[place]]}>
        <View
          accessibilityViewIsModal
          // On iPhones a screen reader's gesture stands for the back button.
          onAccessibilityEscape={closeUnlessBusy}
          style={[styles.sheet, { backgroundColor: colors.panel, maxHeight: place === "full" ? "100%" : tallest }, sheets[place]]}
        >
          <NeverLower>
            {place === "bottom" && closeBeside ? <View style={[styles.grabber, { backgroundColor: colors.line }]} /> : null}
            {/* Nothing in it may scroll or pin to the screen behind. */}
            <BarPlaceContext value={null}>
              <IsOpenContext value={isOpen}>{children}</IsOpenContext>
            </BarPlaceContext>
          </NeverLower>
        </View>
      </KeyboardAvoidingView>
      {/* Neighbours, not nested: a tap on the sheet must not reach the scrim. */}
      <Scrim label={closeBeside} onPress={closeUnlessBusy} />
    </Modal>
  );
}

/**
 * Keeps an open sheet as high as it has been: the next tap would otherwise meet something else than it was meant for, or close the
 * sheet. What stands beside the content gives the sheet that height, and no more than there is room for above the keyboard.
 */
function NeverLower({ children }: { children: ReactNode }) {
  const [height, setHeight] = useState(0);
  return (
    <>
      <View style={{ height }} />
      <View style={styles.content} onLayout={({ nativeEvent }) => setHeight((highest) => Math.max(highest, nativeEvent.layout.height))}>
        {children}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  screen: { ...aboveScrim, flex: 1, alignItems: "center", pointerEvents: "box-none" },
  sheet: { flexDirection: "row", width: "100%", maxWidth: 640, overflow: "hidden" },
  content: { flex: 1 },
  // Tells a sheet that a tap beside it closes.
  grabber: { width: 44, height: 5, borderRadius: 3, marginTop: spacingTokens.sm, marginBottom: -spacingTokens.xs, alignSelf: "center" },
});

const screens: Record<NonNullable<SheetProps["place"]>, ViewStyle> = {
  bottom: { justifyContent: "flex-end" },
  middle: { justifyContent: "center", paddingHorizontal: spacingTokens.lg },
  full: {},
};

const sheets: Record<NonNullable<SheetProps["place"]>, ViewStyle> = {
  bottom: { borderTopLeftRadius: radiusTokens.lg, borderTopRightRadius: radiusTokens.lg },
  middle: { maxWidth: 480, borderRadius: radiusTokens.lg },
  full: { flex: 1, maxWidth: "100%" },
};
