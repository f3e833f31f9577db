import { type Ref, use, useId, useRef } from "react";
import { type HostInstance, type KeyboardTypeOptions, StyleSheet, Text, TextInput, type TextInputInstance, type TextInputProps, View } from "react-native";
import { useAfterTyping } from "@/platform/page/after-typing";
import { HIDDEN_ENTRY } from "@/platform/page/hidden-entry";
import { BarPlaceContext } from "@/ui/blocks/pinned-bar";
import { useLiveText } from "@/ui/text/live-text";
import { useFocusRing } from "@/ui/theme/focus-ring";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";
import { type DateForm, withDateSeparators } from "./date-separators";
import { withDecimalPoint } from "./decimal-comma";
import { EntryListener } from "./entry-listener";
import { type FieldGround, FieldLabel } from "./field-label";
import { withPlainDigits, withPlainSigns } from "./plain-signs";
import { useEntry } from "./screen-entries";

/** A spoken label says more than the label to a screen reader, or stands alone where a panel's title says enough to the eye. */
type Named = { label: string; spokenLabel?: string } | { label?: undefined; spokenLabel: string };

type FieldProps = Named & {
  value: string;
  onChangeText: (text: string) => void;
  /** Replaces the hint. */
  error?: string | null;
  /** Marks a field whose error stands elsewhere. */
  invalid?: boolean;
  hint?: string;
  placeholder?: string;
  multiline?: boolean;
  /** How many lines of a multiline text are in view at once. */
  rows?: number;
  editable?: boolean;
  /** "panel" for a form that lies open on a sheet: the label stands in the text's colour, the input in that of cards. */
  ground?: FieldGround;
  autoCapitalize?: TextInputProps["autoCapitalize"];
  keyboardType?: KeyboardTypeOptions;
  /** For a date or a time: it is typed on the number pad, and its signs come by themselves. */
  dateForm?: DateForm;
  /** Makes the digits of every script 0 to 9, as on a number pad: for what is also found or known by a number. */
  plainDigits?: boolean;
  /** For secrets that are only ever written. */
  secure?: boolean;
  /** The Enter key of a single line. */
  onSubmitEditing?: () => void;
  returnKeyType?: TextInputProps["returnKeyType"];
  /** "submit" leaves the keyboard open for the next field. */
  submitBehavior?: TextInputProps["submitBehavior"];
  /** What the phone may fill in about the person who types. Everything else is about members: no phone or browser keeps it. */
  autoComplete?: TextInputProps["autoComplete"];
  /**
   * For names and running text. A time, an amount or a reference has none: of a pasted "9:30 pm" it would leave "9:30", so that the
   * form refuses what is too long.
   */
  maxLength?: number;
  autoFocus?: boolean;
  ref?: Ref<TextInputInstance>;
};

export function Field({
  label,
  spokenLabel = label,
  value,
  onChangeText,
  error,
  invalid = Boolean(error),
  hint,
  placeholder,
  multiline = false,
  editable = true,
  ground = "background",
  autoCapitalize = "none",
  dateForm,
  keyboardType = dateForm && "number-pad",
  plainDigits = keyboardType?.endsWith("-pad"),
  secure = false,
  autoComplete = "off",
  onSubmitEditing,
  ...input
}: FieldProps) {
  const colors = useThemeColors();
  const { focusProps, focusStyle, selectsOnEntry } = useFocusRing();
  const noteId = useId();
  const field = useRef<HostInstance>(null);
  const keepInView = use(BarPlaceContext)?.keepInView;
  const heard = use(EntryListener);
  const enter = useEntry({ isLocked: !editable, value, view: field });
  const submit = useAfterTyping(() => onSubmitEditing?.());
  useLiveText(error);
  const entered = (text: string) => {
    if (multiline) return text;
    const plain = withPlainSigns(plainDigits ? withPlainDigits(text) : text);
    if (dateForm) return withDateSeparators(plain, value, dateForm);
    return keyboardType === "decimal-pad" ? withDecimalPoint(plain) : plain;
  };
  return (
    <View ref={field} style={styles.field}>
      {label ? <FieldLabel text={label} ground={ground} /> : null}
      <TextInput
        {...input}
        aria-label={spokenLabel}
        aria-invalid={invalid}
        aria-describedby={error || hint ? noteId : undefined}
        value={value}
        onChangeText={(text) => {
          enter();
          onChangeText(entered(text));
          heard?.();
        }}
        placeholder={placeholder}
        placeholderTextColor={colors.muted}
        multiline={multiline}
        editable={editable}
        autoCapitalize={autoCapitalize}
        autoCorrect={false}
        keyboardType={keyboardType}
        autoComplete={autoComplete}
        onSubmitEditing={onSubmitEditing && submit}
        selectTextOnFocus={input.returnKeyType === "search" && selectsOnEntry}
        {...(secure && HIDDEN_ENTRY)}
        onFocus={(event) => {
          focusProps.onFocus(event);
          keepInView?.(field.current);
        }}
        onBlur={() => {
          focusProps.onBlur();
          keepInView?.(null);
        }}
        style={[
          styles.input,
          multiline ? styles.multiline : styles.singleLine,
          { color: colors.text, backgroundColor: colors[ground], borderColor: invalid ? colors.danger : colors.line, opacity: editable ? 1 : 0.6 },
          focusStyle,
        ]}
      />
      {error ? (
        <Text nativeID={noteId} role="alert" aria-live="assertive" style={[styles.error, { color: colors.danger }]}>
          {error}
        </Text>
      ) : hint ? (
        <Text nativeID={noteId} style={[styles.hint, { color: colors.muted }]}>
          {hint}
        </Text>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  field: { gap: spacingTokens.xs, paddingBottom: spacingTokens.xs },
  input: {
    borderWidth: 1,
    borderRadius: radiusTokens.sm,
    paddingHorizontal: spacingTokens.md,
    paddingVertical: spacingTokens.sm,
    fontFamily: fontFamilies.regular,
    // Browsers on iOS enlarge the whole page when a smaller input takes the focus.
    fontSize: 16,
  },
  singleLine: { minHeight: 44, textAlignVertical: "center" },
  multiline: { minHeight: 88, textAlignVertical: "top" },
  error: { fontFamily: fontFamilies.medium, fontSize: typographyTokens.sizes.caption },
  hint: { fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.caption },
});
