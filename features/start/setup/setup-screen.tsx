/*
 * Draws the form for a first gym and hands all its work to two hooks: useGymSetup holds the draft,
 * the errors and the submission, useWarnedSignOut the way out. A session that is neither resolving
 * nor signed in is sent back to the root. The typed fields share one table of inputs, through
 * which Enter and refused submissions move the focus.
 */
import { useEffect, useRef } from "react";
import type { TextInputInstance } from "react-native";
import { useStaffSession } from "@/auth/use-staff-session";
import { CURRENCY_CODES } from "@/contracts/fields/currency-codes";
import { TIME_ZONES } from "@/contracts/fields/time-zones";
import { openScreen } from "@/features/frame/open-screen";
import { AcceptanceRow } from "@/features/start/acceptance-row";
import { isSignedIn } from "@/features/start/start-routes";
import { StartShell, StartText } from "@/features/start/start-shell";
import { useWarnedSignOut } from "@/features/start/warned-sign-out";
import { WarnedSignOutPanel } from "@/features/start/warned-sign-out-panel";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { Field } from "@/ui/forms/field";
import { ListField } from "@/ui/forms/list-field";
import { useGymSetup } from "./use-gym-setup";

/** A future owner's first gym. */
export function SetupScreen() {
  const { state, signOut } = useStaffSession();
  const setup = useGymSetup();
  const leaving = useWarnedSignOut({ signOut, onSignedOut: () => openScreen("/staff/login") });
  // Creating and signing out lock each other: while one runs, the lists, the acceptance row and
  // both buttons are disabled.
  const busy = setup.busy || leaving.busy;

  // A session still being resolved may stay; otherwise a signed-in person would be sent away
  // before the answer is there.
  const mayStay = state.status === "resolving" || isSignedIn(state);
  useEffect(() => {
    if (!mayStay) void openScreen("/");
  }, [mayStay]);

  const fieldOf = useTypedFields(setup);

  return (
    <StartShell title="Set up your gym">
      <StartText text="Create your first gym to continue. Joining an existing gym instead? Open the invitation link the gym sent you." />
      <Panel title="Your details">
        <Field label="Full name (required)" autoComplete="name" {...fieldOf("fullName")} />
        <Field label="Mobile number (optional, unverified)" keyboardType="phone-pad" autoComplete="tel" {...fieldOf("mobileNumber")} />
      </Panel>
      <Panel title="Gym details">
        <Field label="Business name (required)" autoComplete="organization" {...fieldOf("businessName")} />
        <Field label="City (required)" {...fieldOf("city")} />
        <Field label="First branch name (defaults to your city)" {...fieldOf("branchName")} />
        <ListField
          label="Timezone (default Asia/Kolkata)"
          title="Timezone"
          options={TIME_ZONES}
          value={setup.draft.timezone}
          error={setup.errors.timezone}
          disabled={busy}
          onSelect={(timezone) => setup.change("timezone", timezone)}
        />
        <ListField
          label="Currency (default INR)"
          title="Currency"
          options={CURRENCY_CODES}
          value={setup.draft.currency}
          error={setup.errors.currency}
          disabled={busy}
          onSelect={(currency) => setup.change("currency", currency)}
        />
      </Panel>
      <AcceptanceRow termsName="Terms and Conditions" checked={setup.accepted} onToggle={setup.toggleAccepted} disabled={busy} />
      <PinnedBar>
        <StatusLine tone="danger" message={setup.message} />
        <ActionButton
          label={busy ? "Working…" : setup.isGymCreated ? "Retry acceptance recording" : "Create my gym"}
          disabled={busy || !setup.accepted}
          onPress={setup.submit}
        />
      </PinnedBar>
      <ActionButton variant="quiet" label={busy ? "Signing out…" : "Sign out and use a different account"} disabled={busy} onPress={leaving.requestSignOut} />
      <WarnedSignOutPanel pending={leaving.pending} busy={busy} onConfirm={leaving.confirmSignOut} onCancel={leaving.cancelSignOutWarning} />
    </StartShell>
  );
}

/**
 * In the order of the form, which decides both where Enter leads and which wrong field comes
 * first. Timezone and currency are chosen from lists, have no text input and so are not among
 * them.
 */
const TYPED = ["fullName", "mobileNumber", "businessName", "city", "branchName"] as const;
type TypedField = (typeof TYPED)[number];

/** Enter leads from field to field; after a refused form the first wrong one has the focus, which also brings it into view. */
function useTypedFields({ draft, change, errors }: ReturnType<typeof useGymSetup>) {
  // Kept in a ref because inputs come and go without anything having to be drawn again; React
  // passes null when one is unmounted.
  const inputs = useRef<Partial<Record<TypedField, TextInputInstance | null>>>({});
  // Each checked submission brings a new errors object, so the same mistake made twice moves the
  // focus twice. Typing leaves that object alone and therefore never pulls the focus away. With
  // the business name and the city both wrong, the business name gets it.
  useEffect(() => {
    const wrong = TYPED.find((field) => errors[field]);
    if (wrong) inputs.current[wrong]?.focus();
  }, [errors]);

  return (field: TypedField) => {
    // Undefined after "branchName", the last one, which then gets no Enter handling. The others
    // submit without blurring, so the keyboard stays up while the focus moves on.
    const next = TYPED[TYPED.indexOf(field) + 1];
    return {
      ref: (input: TextInputInstance | null) => {
        inputs.current[field] = input;
      },
      value: draft[field],
      onChangeText: (text: string) => change(field, text),
      error: errors[field],
      ...(next && { returnKeyType: "next" as const, submitBehavior: "submit" as const, onSubmitEditing: () => inputs.current[next]?.focus() }),
    };
  };
}
