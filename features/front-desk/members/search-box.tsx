/*
 * Keeps the text while somebody types and hands it to the caller on submit, from the keyboard or
 * from the button beside the box. Clearing is the one step that reports without a submit. Focus is
 * told to two sides: the ring around the box and the caller.
 */
import { type Ref, useRef, useState } from "react";
import { type HostInstance, StyleSheet, TextInput, type TextInputInstance } from "react-native";
import { memberSearchMaxLength } from "@/contracts/members/member-values";
import { useAfterTyping } from "@/platform/page/after-typing";
import { ActionButton } from "@/ui/blocks/action-button";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { withPlainDigits, withPlainSigns } from "@/ui/forms/plain-signs";
import { ThemedText } from "@/ui/text/themed-text";
import { useFocusRing } from "@/ui/theme/focus-ring";
import { Pressable } from "@/ui/theme/pressable";
import { fontFamilies, useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";

type SearchBoxProps = {
  /**
   * Runs when the input takes the focus, which clear can also bring about.
   */
  onFocus: () => void;
  /** The trimmed text; empty ends the search. */
  onSearch: (query: string) => void;
  /**
   * Leads to the whole search row; the input has a ref of its own inside.
   */
  ref?: Ref<HostInstance>;
};

/** Nothing is searched for before the text is submitted. */
export function SearchBox({ onFocus, onSearch, ref }: SearchBoxProps) {
  const colors = useThemeColors();
  const { focusProps, focusStyle, selectsOnEntry } = useFocusRing();
  const input = useRef<TextInputInstance>(null);
  // Holds the text after onChangeText has replaced digits and signs, so the box shows what will be
  // searched for, apart from spaces at the ends.
  const [typed, setTyped] = useState("");
  // Spaces alone give an empty query, which from the keyboard ends a running search.
  const submit = () => onSearch(typed.trim());
  // Only the keyboard goes through this wrapper; the button calls submit directly.
  const enter = useAfterTyping(submit);
  // Reports the empty text itself: submit would still see the typed text of this drawing, as
  // setTyped takes effect with the next one.
  const clear = () => {
    setTyped("");
    onSearch("");
    // The next member can be typed at once.
    input.current?.focus();
  };
  // Clear shows for any typed text, the search button only if something is left after trimming. A
  // single space brings up the first but not the second.
  return (
    <WrapRow accessibilityRole="search" ref={ref}>
      <Share least={160} style={[styles.box, { backgroundColor: colors.panel, borderColor: colors.line }, focusStyle]}>
        <TextInput
          ref={input}
          aria-label="Search members"
          placeholder="Name, member number or email"
          placeholderTextColor={colors.muted}
          value={typed}
          onChangeText={(text) => setTyped(withPlainSigns(withPlainDigits(text)))}
          onSubmitEditing={enter}
          returnKeyType="search"
          selectTextOnFocus={selectsOnEntry}
          maxLength={memberSearchMaxLength}
          autoCapitalize="none"
          autoCorrect={false}
          autoComplete="off"
          spellCheck={false}
          onFocus={(event) => {
            // The input takes one handler, so both are called here; without this call the hook
            // behind the ring would not learn of the focus.
            focusProps.onFocus(event);
            onFocus();
          }}
          onBlur={focusProps.onBlur}
          style={[styles.input, { color: colors.text }]}
        />
        {typed ? (
          <Pressable role="button" aria-label="Clear search" onPress={clear} style={({ pressed }) => [styles.clear, pressed && styles.pressed]}>
            <ThemedText kind="label" strong tone="accent">
              Clear
            </ThemedText>
          </Pressable>
        ) : null}
      </Share>
      {/* Beside the box, so that nothing below moves while somebody types. */}
      {typed.trim() ? <ActionButton label="Search members" onPress={submit} /> : null}
    </WrapRow>
  );
}

/**
 * The border belongs to the box, so that Clear stands inside it. minWidth 0 lets the input shrink
 * and leave Clear its room.
 */
const styles = StyleSheet.create({
  box: { minHeight: 44, flexDirection: "row", alignItems: "center", borderWidth: 1, borderRadius: radiusTokens.sm },
  input: {
    flex: 1,
    minWidth: 0,
    minHeight: 44,
    paddingHorizontal: spacingTokens.md,
    fontFamily: fontFamilies.regular,
    // Browsers on iOS enlarge the whole page when a smaller input takes the focus.
    fontSize: 16,
    // The box around it has the ring.
    outlineStyle: "solid",
    outlineWidth: 0,
  },
  clear: { minWidth: 44, minHeight: 44, alignItems: "center", justifyContent: "center", paddingHorizontal: spacingTokens.sm },
  pressed: { opacity: 0.6 },
});
