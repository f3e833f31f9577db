/*
 * Lets a display start only for a gym that is among the account's memberships. Once the account
 * has been read and lists the gym, control passes to `GymDisplaySurface`; before that, or if the
 * read fails, a plain page shows loading, refusal or failure. When no gym is given, the chooser
 * keeps the picked id in its own state and hands it to the same membership check, so a choice
 * takes no shortcut.
 */
import { useRouter } from "expo-router";
import { type ReactNode, useState } from "react";
import type { ApiFailureKind } from "@/api/api-outcome";
import { Screen } from "@/features/frame/screen";
import { TextPanel } from "@/features/frame/text-panel";
import { useAccount } from "@/features/frame/use-account";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { Panel } from "@/ui/blocks/panel";
import { Choices } from "@/ui/forms/choices";
import { ThemedText } from "@/ui/text/themed-text";
import { GymDisplaySurface } from "./gym-display-surface";

const INTRO = "Leave this screen open on the device at reception.";
/**
 * Used twice in `GymChoice`, in the info and as visible text, so that both keep the same wording.
 */
const ONE_GYM = "The display belongs to one gym at a time.";

/** What stands there before a display can be opened. */
export function DisplayPage({ children }: { children: ReactNode }) {
  // The button here only navigates. In this module the page is never drawn together with
  // `GymDisplaySurface`, so it has no display to close.
  const router = useRouter();
  return (
    <Screen kind="form" title="Gym QR display" intro={INTRO}>
      {children}
      <ActionButton variant="quiet" label="Back to staff home" onPress={() => router.dismissTo("/staff/live")} />
    </Screen>
  );
}

/** Shows the display to members of the gym's staff only. */
export function GymDisplayAccess({ businessId }: { businessId: string }) {
  // Three cases follow from `read`: null while loading, a failure with its kind, or the account's
  // data.
  const { read, reload } = useDisplayAccount();
  if (read?.ok) {
    // Looked up on every render. If a later read no longer lists the gym, the surface is unmounted
    // and the notice about changed access takes its place.
    const membership = read.data.memberships.find(({ business_id }) => business_id === businessId);
    if (membership) return <GymDisplaySurface businessId={businessId} gymName={membership.business_name} />;
  }
  // A successful read gets this far only when the gym was not among the memberships.
  return (
    <DisplayPage>
      {read === null ? (
        <LoadingBlock what="your gym access" />
      ) : read.ok ? (
        <TextPanel title="Gym access changed" text="This account no longer has access to the selected gym. No display was opened." />
      ) : (
        <FailedAccount kind={read.kind} onRetry={reload} />
      )}
    </DisplayPage>
  );
}

/** For a link that names no gym while none is selected. The choice is the display's alone. */
export function BusinessChooser() {
  const account = useDisplayAccount();
  // Lives only as long as this component. Nothing here clears it, so after a choice the list comes
  // back only when the chooser is mounted afresh.
  const [businessId, setBusinessId] = useState("");
  if (businessId) return <GymDisplayAccess businessId={businessId} />;
  return (
    <DisplayPage>{account.read === null ? <LoadingBlock what="your gym access" /> : <GymChoice account={account} onChoose={setBusinessId} />}</DisplayPage>
  );
}

function GymChoice({ account: { read, reload }, onChoose }: { account: ReturnType<typeof useDisplayAccount>; onChoose: (businessId: string) => void }) {
  // `BusinessChooser` shows the loading block for null itself; this check narrows the type for the
  // lines below.
  if (!read) return null;
  // Signing in again is the only way on from an ended session.
  if (!read.ok) return <FailedAccount kind={read.kind} onRetry={read.kind === "unauthorized" ? undefined : reload} />;
  const { memberships } = read.data;
  // An account without gyms gets its own text, since the choices below would have no options.
  if (memberships.length === 0) return <TextPanel title="No gym access" text="This account has no gym membership yet, so it cannot host a display." />;
  // Nothing is marked as selected, because picking an option replaces this panel at once with the
  // access check.
  return (
    <Panel
      title="Choose a gym"
      info={[ONE_GYM, "Members scan the rotating code with the member app; it names the branch display only and carries no member identity."]}
    >
      <ThemedText kind="body" tone="muted">
        {ONE_GYM}
      </ThemedText>
      <Choices
        name="Gym"
        options={memberships.map(({ business_id, business_name }) => ({ value: business_id, label: business_name }))}
        selected={null}
        onSelect={onChoose}
      />
    </Panel>
  );
}

/** `read` is null while the first read of this session runs. */
function useDisplayAccount() {
  const me = useAccount();
  return { read: me.status === "ready" ? me.data : null, reload: me.reload };
}

/**
 * Without `onRetry` the panel has no button, which is how `GymChoice` handles an ended session.
 */
type FailedAccountProps = { kind: ApiFailureKind; onRetry?: () => void };

function FailedAccount({ kind, onRetry }: FailedAccountProps) {
  // Only an ended session has its own wording. Every other kind, a refusal included, is shown as a
  // failed load.
  const [title, text] =
    kind === "unauthorized"
      ? ["Session expired", "Your staff session has expired or was ended. Sign in again to continue."]
      : ["API unavailable", "Your gym access could not be loaded from this device."];
  return (
    <TextPanel title={title} text={text}>
      {onRetry ? <ActionButton label="Try again" onPress={onRetry} /> : null}
    </TextPanel>
  );
}
