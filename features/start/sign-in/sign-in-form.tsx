/*
 * Draws the sign-in card in one of three shapes: Google, email address, or address with code. The
 * form object decides which one through its method and step, and it also holds the typed texts and
 * the submit functions. Nothing is stored here; each press or edit goes back to that object and
 * returns as new props.
 */
import { StyleSheet } from "react-native";
import { ActionButton } from "@/ui/blocks/action-button";
import { Field } from "@/ui/forms/field";
import { ThemedText } from "@/ui/text/themed-text";
import { Pressable } from "@/ui/theme/pressable";
import { Panel } from "./sign-in-blocks";
import { isCompleteStaffCode } from "./sign-in-input";
import type { StaffLogin } from "./use-staff-login";

type SignInFormProps = { form: StaffLogin["form"]; busy: boolean };

export function SignInForm({ form, busy }: SignInFormProps) {
  return <Panel>{form.method === "google" ? <GoogleSignIn form={form} busy={busy} /> : <EmailSignIn form={form} busy={busy} />}</Panel>;
}

function GoogleSignIn({ form, busy }: SignInFormProps) {
  return (
    <>
      <ActionButton label={busy ? "Opening Google…" : "Continue with Google"} disabled={busy} onPress={form.submitGoogle} />
      <ActionButton variant="quiet" label="Use email instead" disabled={busy} onPress={() => form.chooseMethod("email")} />
    </>
  );
}

function EmailSignIn({ form, busy }: SignInFormProps) {
  const asksForCode = form.step === "code";
  // At the address step the button is always ready, whatever has been typed; at the code step it
  // waits for six digits, so "12345" leaves it disabled.
  const isReady = !asksForCode || isCompleteStaffCode(form.code);
  // One button serves both steps, and its label below follows the same flag.
  const submit = asksForCode ? form.submitCode : form.submitEmail;
  // The address stays editable at the code step, but Enter in it no longer submits, so no second
  // code is requested by accident. Enter in the code field does nothing until the code is
  // complete. That field is mounted only at this step, which is why autoFocus takes effect just
  // when the code is asked for.
  return (
    <>
      {form.hasGoogle ? <ActionButton variant="quiet" label="Back to Google sign-in" disabled={busy} onPress={() => form.chooseMethod("google")} /> : null}
      <Field
        label="Work email"
        placeholder="name@example.com"
        value={form.email}
        onChangeText={form.setEmail}
        editable={!busy}
        keyboardType="email-address"
        autoComplete="email"
        returnKeyType={asksForCode ? "next" : "send"}
        onSubmitEditing={asksForCode ? undefined : form.submitEmail}
      />
      {asksForCode ? (
        <Field
          label="Six-digit code"
          placeholder="000000"
          value={form.code}
          onChangeText={form.setCode}
          editable={!busy}
          keyboardType="number-pad"
          autoComplete="one-time-code"
          autoFocus
          onSubmitEditing={isReady ? form.submitCode : undefined}
        />
      ) : null}
      <ActionButton
        label={busy ? "Working…" : asksForCode ? "Verify code" : "Send code"}
        variant={isReady ? "primary" : "quiet"}
        disabled={busy || !isReady}
        onPress={submit}
      />
      {asksForCode ? (
        <Pressable role="link" disabled={busy} onPress={form.useOtherEmail} style={styles.link}>
          <ThemedText kind="label" strong tone="accent">
            Use a different email
          </ThemedText>
        </Pressable>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  link: { minHeight: 44, alignItems: "center", justifyContent: "center" },
});
