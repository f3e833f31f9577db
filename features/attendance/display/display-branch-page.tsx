/*
 * Lets staff pick a branch and open its display, and tells how the last attempt or display ended.
 * The page keeps no state: `display` supplies the data and the actions, and its `phase` decides
 * which panels appear. Loading the branches and opening a display are separate matters, so the
 * failure of one is shown apart from that of the other.
 */
import { useRouter } from "expo-router";
import { AlertText } from "@/features/frame/alert-text";
import { Screen } from "@/features/frame/screen";
import { SignInButton } from "@/features/frame/sign-in-button";
import { TextPanel } from "@/features/frame/text-panel";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { Panel } from "@/ui/blocks/panel";
import { StatusLine } from "@/ui/blocks/status-line";
import { BranchChoice } from "@/ui/forms/branch-choice";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { failureNotice, gymDisplayPhaseCopy } from "./gym-display-copy";
import type { GymDisplay } from "./use-gym-display";

const CHOICE_INFO = "Members scan the code with the member app; it names the branch display only and carries no member identity.";

/** Where a display is opened, and what became of the last one. */
export function DisplayBranchPage({ display, gymName }: { display: GymDisplay; gymName: string }) {
  const router = useRouter();
  // `branches` has three cases once loading is over: missing means that the read failed and offers
  // a reload, a filled list brings the choice, and an empty one brings neither panel.
  const { isLoading, reload, branches, state } = display;
  return (
    <Screen kind="form" title="Gym QR display" intro={`${gymName}. Leave this screen open on the device at reception.`}>
      <StatusLine message={gymDisplayPhaseCopy[state.phase]} />
      {isLoading ? <LoadingBlock what="branches and recording access" /> : null}
      {isLoading || branches ? null : (
        <TextPanel title="Display unavailable" text="Branches and recording access could not be confirmed. No display was opened.">
          <ActionButton label="Try again" onPress={reload} />
        </TextPanel>
      )}
      {branches && branches.length > 0 ? <BranchPanel display={display} branches={branches} /> : null}
      <FailurePanel display={display} />
      {state.phase === "closed" ? <Note text="The previous display is closed and its codes no longer scan. Open a new one above." /> : null}
      <ActionButton variant="quiet" label="Back to staff home" onPress={() => router.dismissTo("/staff/live")} />
    </Screen>
  );
}

/**
 * Takes `branches` apart from `display`, because the page has already ruled out a missing or empty
 * list.
 */
function BranchPanel({ display, branches }: { display: GymDisplay; branches: readonly { id: string; name: string }[] }) {
  const { state, branch, chooseBranch, open } = display;
  // While an open is under way the button is disabled: each open begins a new generation in the
  // controller, and a second press would make the first answer a late one.
  const isOpening = state.phase === "opening";
  return (
    <Panel title="Choose a branch" info={CHOICE_INFO}>
      <ThemedText kind="body" tone="muted">
        {branch ? `The display will show check-in for ${branch.name}.` : "Pick the branch this desk belongs to."}
      </ThemedText>
      <BranchChoice name="Branch" branches={branches} selectedId={branch?.id ?? null} onSelect={chooseBranch} />
      <ActionButton label={isOpening ? "Opening…" : "Open display"} disabled={!branch || isOpening} onPress={open} />
    </Panel>
  );
}

/**
 * Renders for two phases and gives null for the rest, so the page can place it without a
 * condition.
 */
function FailurePanel({ display: { state, branch, open } }: { display: GymDisplay }) {
  // This phase has no button here. The way on is the branch panel above, whose "Open display"
  // stays usable once the other display is closed.
  if (state.phase === "already-open") {
    return (
      <Panel title="Display already open">
        <AlertText tone="danger" text={failureNotice("already-open").message} />
        <Note text="This screen will not keep retrying. Open a display here again only after the other one is closed." />
      </Panel>
    );
  }
  // Past this line the phase is "unreachable", the one for which `failure` is looked up.
  if (state.phase !== "unreachable") return null;
  // `retryable` and `signIn` are independent, and each brings its own button. Trying again runs
  // the same `open` as the branch panel, so it too is disabled until a branch is chosen.
  const { message, retryable, signIn } = failureNotice(state.failure);
  return (
    <Panel title={signIn ? "Staff access changed" : "Connection lost"}>
      <AlertText tone="danger" text={message} />
      {retryable ? <ActionButton label="Try again" disabled={!branch} onPress={open} /> : null}
      {signIn ? <SignInButton /> : null}
    </Panel>
  );
}
