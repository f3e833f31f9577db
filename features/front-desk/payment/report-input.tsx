import type { Ref } from "react";
import { StyleSheet, TextInput, type TextInputInstance, type TextInputProps, View } from "react-native";
import { useFocusRing } from "@/ui/focus-ring";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme";
import { ThemedText } from "@/ui/themed-text";
import { radiusTokens, spacingTokens } from "@/ui/tokens";

type ReportInputProps = Pick<
  TextInputProps,
  "value" | "onChangeText" | "placeholder" | "maxLength" | "keyboardType" | "returnKeyType" | "onSubmitEditing" | "submitBehavior"
> & {
  /** What a screen reader calls the field, in the words of its panel. */
  name: string;
  /** Stands above the field where the panel's title does not say enough. */
  label?: string;
  invalid: boolean;
  disabled: boolean;
  ref?: Ref<TextInputInstance>;
};

/** A field inside a titled panel, which shows the error of all its fields once. */
export function ReportInput({ name, label, invalid, disabled, ref, ...input }: ReportInputProps) {
  const colors = useThemeColors();
  const { focusProps, focusStyle } = useFocusRing();
  return (
    <View style={styles.field}>
      {label ? (
        <ThemedText tone="muted" style={styles.label}>
          {label}
        </ThemedText>
      ) : null}
      <TextInput
        {...input}
        {...focusProps}
        ref={ref}
        aria-label={name}
        aria-invalid={invalid}
        editable={!disabled}
        autoCapitalize="none"
        autoComplete="off"
        autoCorrect={false}
        placeholderTextColor={colors.muted}
        style={[
          styles.input,
          { color: colors.text, backgroundColor: colors.background, borderColor: invalid ? colors.danger : colors.line, opacity: disabled ? 0.6 : 1 },
          focusStyle,
        ]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  field: { gap: spacingTokens.xs },
  label: { fontFamily: fontFamilies.medium, fontSize: typographyTokens.sizes.label },
  input: {
    minHeight: 44,
    borderWidth: 1,
    borderRadius: radiusTokens.sm,
    paddingHorizontal: spacingTokens.md,
    paddingVertical: spacingTokens.sm,
    fontFamily: fontFamilies.regular,
    // Browsers on iOS enlarge the whole page when a smaller input takes the focus.
    fontSize: 16,
    textAlignVertical: "center",
  },
});
