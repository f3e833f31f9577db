/*
 * Asks for the terms and the privacy policy, and offers signing out as the other way to leave.
 * TermsForm joins two hooks: one loads, ticks and records the acceptance, the other handles a
 * sign-out that may first need a warning. The sign-out works on the session held by the terms
 * hook, so both act on the same one.
 */
import { staffApi } from "@/api/staff-api";
import { openScreen } from "@/features/frame/open-screen";
import { AcceptanceRow } from "@/features/start/acceptance-row";
import { StartShell, StartText } from "@/features/start/start-shell";
import { useWarnedSignOut } from "@/features/start/warned-sign-out";
import { WarnedSignOutPanel } from "@/features/start/warned-sign-out-panel";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { Panel } from "@/ui/blocks/panel";
import { StatusLine } from "@/ui/blocks/status-line";
import { useTermsAcceptance } from "./use-terms-acceptance";

/** Asks every account once for the current terms and privacy policy. */
export function TermsScreen() {
  // The check stands outside TermsForm, so its hooks, which read the session and the stored
  // acceptance, do not start in a build without an API.
  return <StartShell title="Terms and privacy">{staffApi ? <TermsForm /> : <NotConfigured />}</StartShell>;
}

function NotConfigured() {
  return (
    <Panel title="Sign-in is not configured">
      <StartText text="This build cannot reach the staff API. Reinstall a build with a configured API origin and sign in again." />
    </Panel>
  );
}

function TermsForm() {
  const terms = useTermsAcceptance();
  const leaving = useWarnedSignOut({ signOut: terms.session.signOut, onSignedOut: () => openScreen("/staff/login") });
  // Either action blocks both: nobody can accept while a sign-out runs, or sign out while an
  // acceptance is being recorded.
  const busy = terms.busy || leaving.busy;

  // Comes after all hooks, as React needs the same hooks in each render.
  if (terms.isLoading) return <LoadingBlock what="your acceptance" />;
  return (
    <>
      <Panel title="One acceptance">
        <StartText text="Before you continue, please accept the Tovrek Terms of Service and Privacy Policy. This is recorded once for your account." />
      </Panel>
      <AcceptanceRow termsName="Terms of Service" checked={terms.checked} onToggle={terms.toggle} disabled={busy} />
      <StatusLine tone="danger" message={terms.error} />
      <ActionButton label={busy ? "Working…" : "Accept and continue"} disabled={busy || !terms.checked} onPress={terms.accept} />
      <ActionButton variant="quiet" label={busy ? "Signing out…" : "Sign out and use a different account"} disabled={busy} onPress={leaving.requestSignOut} />
      <WarnedSignOutPanel pending={leaving.pending} busy={busy} onConfirm={leaving.confirmSignOut} onCancel={leaving.cancelSignOutWarning} />
    </>
  );
}
